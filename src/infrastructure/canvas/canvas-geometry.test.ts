import { expect, test } from 'vitest'
import { connection, resource } from '../testing/designs.ts'
import { handleSides, labelFractions } from './connection-ends.ts'
import { placeEdgeLabel, placeEdgeLabels } from './place-edge-labels.ts'

const at = (id: string, x: number, y: number) => resource(id, 'service', { x, y })

test('dots look towards what they are connected to', () => {
  const sourceSide = (x: number, y: number) =>
    handleSides([at('a', 0, 0), at('b', x, y)], [connection('a>b')]).get('a')?.source
  expect(sourceSide(220, 80)).toBe('right')
  expect(sourceSide(-220, 160)).toBe('bottom')
  expect(sourceSide(-400, 80)).toBe('left')
  expect(sourceSide(0, 0)).toBe('right')
  expect(handleSides([at('a', 0, 0)], []).get('a')).toEqual({ target: 'left', source: 'right' })
  const both = handleSides([at('a', 0, 0), at('b', 0, 300), at('c', -900, 0)], [connection('a>b'), connection('c>a')])
  expect(both.get('a')).toEqual({ target: 'left', source: 'bottom' })
})

test('the labels of a fan spread out, the nearest first', () => {
  const nodes = [at('a', 0, 0), at('far', 900, 0), at('near', 300, 0)]
  const fractions = labelFractions(nodes, [connection('a>far'), connection('a>near')])
  expect([...fractions]).toEqual([
    ['a-near', 0.25],
    ['a-far', 0.75],
  ])
})

const line = (length: number) => [
  [0, 0],
  [length, 0],
]

test.each([
  [400, 0.5, 200],
  [400, 0.05, 70],
  [100, 0.9, 50],
])('on a free line of %i, %f along, a label stands at %i', (length, fraction, x) => {
  expect(placeEdgeLabel(line(length), fraction, [], [])).toEqual({ x, y: 0 })
})

test('labels on one line make room for each other', () => {
  const route = { points: line(400), fraction: 0.5 }
  const points = placeEdgeLabels(
    [
      { ...route, id: 'b' },
      { ...route, id: 'a' },
    ],
    [],
  )
  expect(points.get('a')).toEqual({ x: 200, y: 0 })
  expect(points.get('b')).toEqual({ x: 340, y: 0 })
})

test('a label without room on its line stands beside it', () => {
  // Two boxes cover the line from its start to its end, with a gap that is too low for a label.
  const boxes = [
    { x: -20, y: 10 },
    { x: 200, y: 10 },
  ]
  expect(placeEdgeLabel(line(400), 0.5, boxes, [])).toEqual({ x: 200, y: -10, anchor: { x: 200, y: 0 } })
  // From inside of a box no line leads out without crossing it.
  expect(
    placeEdgeLabel(
      line(400),
      0.5,
      boxes.map(({ x }) => ({ x, y: -40 })),
      [],
    ),
  ).toBeUndefined()
  expect(placeEdgeLabel(line(0), 0.5, [], [])).toBeUndefined()
})
