import { expect, test } from 'vitest'
import { driftText } from './billing-drift.ts'
import { serverBars } from './server-bars.ts'
import { signupText } from './signup-figures.ts'

const entry = { driftPct: 5, provider: 'cloudflare' }

test.each([
  [{ ...entry }, 'Within ±5% ceiling · cloudflare in sync'],
  [{ ...entry, driftPct: -5.5 }, 'Exceeds ±5% ceiling (cloudflare)'],
  [{ ...entry, driftPct: 0, problem: 'No invoice yet' }, 'cloudflare · No invoice yet'],
])('a drift of $driftPct% reads "%s"', (last, text) => expect(driftText(last, 5)).toBe(text))

test('servers with the same short name have bars of their own', () => {
  const names = ['Fourteen chars', 'Shore Watchers of the North', 'Shore Watchers of the South']
  expect(serverBars(names.map(name => ({ name, usedHours: 1 }))).map(({ name }) => name)).toEqual([
    'Fourteen chars',
    'Shore Watcher…',
    'Shore Watcher… (2)',
  ])
})

test.each([
  [[0, 0], 10, 'Quiet signup window over the last 24 hours.'],
  [[3, 7, 7], 7, 'Peak 7/hr at 01:00 UTC · 2 hours at limit'],
  [[3, 1], 3, 'Peak 3/hr at 00:00 UTC · 1 hour at limit'],
])('signups of %j an hour against %i', (counts, limit, text) => {
  const hours = counts.map((count, hour) => ({ hour: `2026-03-14T0${hour}:00:00.000Z`, count }))
  expect(signupText(hours, limit)).toBe(text)
})
