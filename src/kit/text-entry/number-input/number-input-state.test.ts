import { expect, it } from 'vitest'
import { initialState, numberInputMode, type Platform } from './number-input-state.ts'

it.each<[Platform, string, { min?: number; step?: number }]>([
  ['ios', 'text', {}],
  ['android', 'numeric', { min: -5, step: 0.5 }],
  ['ios', 'decimal', { min: 0, step: 0.5 }],
  ['other', 'decimal', { step: 0.5 }],
  ['other', 'numeric', {}],
])('on %s the keyboard is %s for %j', (platform, mode, options) => {
  expect(numberInputMode({ ...initialState(options), platform })).toBe(mode)
})

it('an empty value is no missing one', () => {
  expect(initialState({ value: null, defaultValue: 5 })).toMatchObject({ value: null, initial: 5, text: '' })
})

it('steps percentages by the last digit that they show', () => {
  const format = { style: 'percent', maximumFractionDigits: 1 } as const
  expect(initialState({ format })).toMatchObject({ step: 0.001, largeStep: 0.01, smallStep: 0.0001 })
})
