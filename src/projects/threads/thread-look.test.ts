import { expect, test } from 'vitest'
import type { Thread, ThreadControl } from '#modules/thread/data.ts'
import { isStartingUp, sinceText, threadLook } from './thread-look.ts'

const cases: readonly (readonly [Thread['state'], readonly ThreadControl[], string, string])[] = [
  ['waiting', ['ask', 'markReady'], '', ''],
  ['working', ['finish', 'stop', 'stop'], 'Stop Resolve', 'Stop'],
  ['ready', ['reopen', 'finish', 'rename'], 'Rename Resolve Reopen', 'Rename Resolve'],
  ['done', ['finish', 'reopen'], 'Resolve Reopen', 'Reopen'],
]
test.each(cases)(
  'a thread that is %s with %j has the controls "%s" and the menu "%s"',
  (state, can, controls, menu) => {
    const look = threadLook({ thread: { state }, can: [...can] })
    const labels = (list: readonly { readonly label: string }[]) => list.map(({ label }) => label).join(' ')
    expect([labels(look.controls), labels(look.menu)]).toEqual([controls, menu])
  },
)

test('a thread starts up until it has done something', () => {
  expect(isStartingUp({ state: 'working' })).toBe(true)
  expect(isStartingUp({ state: 'working', lastActiveAt: '2026-12-24T15:05:00Z' })).toBe(false)
  expect(isStartingUp({ state: 'failed' })).toBe(false)
})

test.each([
  ['2026-12-24T20:05:00Z', '2026-12-25T02:00:00Z', 'Since 3:05 PM'],
  ['2026-12-24T20:05:00Z', '2026-12-25T05:01:00Z', 'Since Thu, Dec 24 at 3:05 PM'],
  ['2025-12-24T20:05:00Z', '2026-12-25T05:01:00Z', 'Since Wed, Dec 24, 2025 at 3:05 PM'],
])('%s, seen at %s, is "%s"', (date, now, text) => {
  expect(sinceText(new Date(date), new Date(now), 'America/New_York').replaceAll('\u202f', ' ')).toBe(text)
})
