import { expect, test } from 'vitest'
import { describeChange, valueBefore } from './change-log.ts'

test.each([
  ['agent', 'Volume', 0.3333, 'Agent set Volume to 0.33'],
  ['mouse', 'Labels', [], 'You set Labels to none'],
  ['keyboard', 'Labels', ['bug', 'later'], 'You set Labels to bug, later'],
  ['touch', 'Crop', { x: 0.125, size: { width: 2.999 } }, 'You set Crop to {x:0.13,size:{width:3}}'],
  ['programmatic', undefined, true, 'You set switch to true'],
] as const)('a change by %s of %s reads well', (source, label, value, text) => {
  expect(describeChange({ source, label, component: 'switch', value })).toBe(text)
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
