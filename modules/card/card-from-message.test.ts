import { expect, test } from 'vitest'
import { cardFromMessage } from './card-from-message.ts'

const titleOf = (text: string) => cardFromMessage({ text }).title

test.each([
  ['\r\n## - [ ] Fix  the\tsync\r\nToday', 'Fix the sync'],
  ['> > 2) quoted', 'quoted'],
  ['#hashtag stays', '#hashtag stays'],
  ['x'.repeat(120), 'x'.repeat(120)],
  ['x'.repeat(200), `${'x'.repeat(119)}…`],
  [`${'x'.repeat(71)} ${'y'.repeat(60)}`, `${'x'.repeat(71)}…`],
  [`${'x'.repeat(70)} ${'y'.repeat(60)}`, `${'x'.repeat(70)} ${'y'.repeat(48)}…`],
  [`${'x'.repeat(118)}🦀🦀`, `${'x'.repeat(118)}…`],
])('%j has the title %j', (text, title) => expect(titleOf(text)).toBe(title))

test.each([
  [{ authorName: ' Ann ', placeLabel: '#app' }, 'Ann in #app'],
  [{ authorName: 'Ann' }, 'Ann'],
  [{ placeLabel: '#app' }, '#app'],
  [{}, 'chat'],
])('%j is where it comes from', (from, header) => {
  expect(cardFromMessage({ text: ' One\r\n \r\n  Two\n', ...from }).body).toBe(`From ${header}:\n\n> One\n>\n>   Two`)
})

test('a message without words is followed up', () => {
  const card = cardFromMessage({ text: ' \n', authorName: 'Ann', placeLabel: '#app' })
  expect(card).toEqual({ title: 'Follow up from #app', intent: '', body: 'From Ann in #app.' })
  expect(titleOf('')).toBe('Follow up from chat')
})

test('a body keeps to what a card takes', () => {
  expect(cardFromMessage({ text: 'x '.repeat(15_000) }).body).toMatch(/^From chat:\n\n> x .{19900,} x…$/)
})
