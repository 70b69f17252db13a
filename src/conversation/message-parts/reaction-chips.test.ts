import { expect, test } from 'vitest'
import { firstChips, nextChips } from './reaction-chips.ts'

const reactions = (text: string) => Array.from(text, emoji => ({ emoji, count: 1, mine: false, names: [] }))
const PHASES = { there: '', coming: '+', leaving: '-' }

test.each([
  ['AB', ['ABC'], 'A B +C'],
  ['ABC', ['AC'], 'A -B C'],
  ['AB', ['', 'A'], '+A -B'],
  ['A', ['BA', 'A'], '-B A'],
])('%s, then %j', (first, later, expected) => {
  const chips = later.reduce((before, text) => nextChips(before, reactions(text)), firstChips(reactions(first)))
  expect(chips.map(({ reaction, phase }) => PHASES[phase] + reaction.emoji).join(' ')).toBe(expected)
})
