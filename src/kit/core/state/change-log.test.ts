import { expect, test } from 'vitest'
import { describeChange, sameChangeValue, valueBefore } from './change-log.ts'

/** An item as a page may make it: its icon leads back to the component that drew it. */
const bug = { value: 'bug', icon: {} }
bug.icon = { owner: bug }

test.each([
  ['agent', 'Volume', 0.3333, 'Agent set Volume to 0.33'],
  ['mouse', 'Labels', [], 'You set Labels to none'],
  ['keyboard', 'Labels', ['bug', 'later'], 'You set Labels to bug, later'],
  ['touch', 'Crop', { x: 0.125, size: { width: 2.999 } }, 'You set Crop to {x:0.13,size:{width:3}}'],
  ['mouse', 'Label', bug, 'You set Label to bug'],
  ['programmatic', undefined, true, 'You set switch to true'],
] as const)('a change by %s of %s reads well', (source, label, value, text) => {
  expect(describeChange({ source, label, component: 'switch', value })).toBe(text)
})

test('values are the same when they read the same', () => {
  const pairs = [
    [{ x: 1 }, { x: 1 }],
    [{ x: 1 }, { x: 2 }],
    [bug, bug],
    [bug, { ...bug }],
  ]
  expect(pairs.map(([a, b]) => sameChangeValue(a, b))).toEqual([true, false, true, false])
})

test('a history knows what a key held at each of its positions', () => {
  const of = (ref: string, previous: number, value: number, reverted = false) => ({
    ref,
    key: 'value',
    previous,
    value,
    reverted,
  })
  const history = [of('c1', 1, 2), of('c2', 7, 8), of('c1', 2, 3, true), of('c1', 3, 4)]
  const values = [0, 1, 2, 3, 4].map(position => valueBefore(history, position, 'c1:value'))
  expect(values).toEqual([1, 2, 2, 2, 4])
})
