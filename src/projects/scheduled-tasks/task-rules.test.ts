import { expect, test } from 'vitest'
import type { Firing, Repeat, Trigger } from '#modules/trigger/data.ts'
import { draftFromTask, draftIsComplete, newTaskDraft, pickRepeatKind, repeatOfDraft } from './task-draft.ts'
import { firingLine, repeatText, taskBadge, taskLook, whenText } from './task-look.ts'

const timeZone = 'America/New_York'
const at = '2026-11-25T14:00:00.000Z'
const task: Trigger = {
  id: 't',
  placeId: 'p',
  kind: 'schedule',
  name: 'Recap',
  what: 'Sum up',
  state: 'on',
  madeBy: 'u',
  failures: 0,
  createdAt: at,
  updatedAt: at,
}
const spaces = (text: string | undefined) => text?.replaceAll('\u202f', ' ')

const repeats: readonly (readonly [Omit<Repeat, 'timeZone'>, string, Partial<Repeat>])[] = [
  [{ every: 'hour', time: '00:05' }, 'Every hour at :05', {}],
  [{ every: 'day', time: '00:30' }, 'Every day at 12:30 AM', {}],
  [{ every: 'week', time: '13:05', weekday: 0 }, 'Every Sunday at 1:05 PM', {}],
  [
    { every: 'weekdays', time: '09:05' },
    'Every weekday at 9:05 AM',
    { every: 'cron', time: '00:00', cron: '5 9 * * 1-5' },
  ],
  [{ every: 'minutes', time: '00:00', intervalMinutes: 30 }, 'Every 30 minutes', {}],
  [{ every: 'once', time: '09:00', date: '2026-01-05' }, 'Once, on Jan 5 at 9:00 AM', {}],
  [{ every: 'cron', time: '00:00', cron: '0 9 * * 1' }, 'Custom: 0 9 * * 1', {}],
]
test.each(repeats)('%j reads "%s", and the form saves it with %j', (given, text, change) => {
  const repeat = { ...given, timeZone: 'Europe/Paris' }
  expect(spaces(repeatText(repeat))).toBe(text)
  expect(repeatOfDraft(draftFromTask({ ...task, repeat }, timeZone))).toEqual({ ...repeat, ...change })
})

const inBerlin = { now: new Date(at), whoIs: () => undefined, paused: false, timeZone: 'Europe/Berlin' }
test.each([
  [{ every: 'day' }, 'Every day at 9:00 AM (America/New York)'],
  [{ every: 'minutes', intervalMinutes: 30 }, 'Every 30 minutes'],
  [{ every: 'day', timeZone: 'Mars/Base_One' }, 'Every day at 9:00 AM (Mars/Base One)'],
] as const)('who lives elsewhere reads of %j where that time is meant', (change, text) =>
  expect(spaces(taskLook({ ...task, repeat: { time: '09:00', timeZone, ...change } }, inBerlin).repeat)).toBe(text),
)

test.each([
  [15, '*/15 * * * *'],
  [90, '0 9 * * 1-5'],
])('every %i minutes is kept until another repeat is picked; "Custom" then begins with %s', (intervalMinutes, cron) => {
  const repeat: Repeat = { every: 'minutes', time: '00:00', timeZone, intervalMinutes }
  const draft = draftFromTask({ ...task, repeat }, timeZone)
  expect(repeatOfDraft(pickRepeatKind(draft, 'custom'))?.cron).toBe(cron)
  expect(repeatOfDraft(pickRepeatKind(draft, 'day'))?.every).toBe('day')
})

test.each([
  [{ schedule: 'hour', minute: '' }, true],
  [{ schedule: 'hour', minute: '60' }, false],
  [{ schedule: 'hour', minute: '2.5' }, false],
  [{ schedule: 'hour', minute: '-1' }, false],
  [{ schedule: 'day', time: '24:00' }, false],
  [{ schedule: 'custom', cron: ' 0 9 * *  1-5 ' }, true],
  [{ schedule: 'custom', cron: '0 9 * * 1-5 2026' }, false],
  [{ kind: 'github', githubEvent: ' ' }, false],
  [{ kind: 'webhook', time: '' }, true],
  [{ name: ' ' }, false],
] as const)('a draft with %j can be saved: %s', (change, isComplete) => {
  expect(draftIsComplete({ ...newTaskDraft(timeZone), name: 'a', what: 'b', ...change })).toBe(isComplete)
})

const now = new Date('2026-11-25T05:30:00Z')
test.each([
  ['2026-11-25T14:00:00Z', 'Today, 9:00 AM'],
  ['2026-11-25T04:30:00Z', 'Yesterday, 11:30 PM'],
  ['2026-11-26T14:00:00Z', 'Tomorrow, 9:00 AM'],
  ['2026-11-27T14:00:00Z', 'Nov 27, 9:00 AM'],
  ['2027-01-03T14:00:00Z', 'Jan 3, 2027, 9:00 AM'],
])('%s is "%s"', (time, text) => expect(spaces(whenText(time, now, timeZone))).toBe(text))

const firing = { id: 'f', triggerId: 't', at, outcome: 'failed' } as Firing

test('a run tells why it didn’t happen', () => {
  const lines = [firing, { ...firing, why: 'No credits.' }, { ...firing, outcome: 'skipped' as const }]
  const said = lines.map(line => firingLine(line, now, timeZone)).map(({ text, state }) => `${spaces(text)} ${state}`)
  const when = 'Today, 9:00 AM. '
  expect(said).toEqual([`${when}It didn’t run. Error`, `${when}No credits. Error`, `${when}It was skipped. Cancelled`])
})

test('what its maker left can be taken over; the project’s pause holds up what is on', () => {
  const options = { now, whoIs: () => undefined, paused: false, lastFiring: firing }
  const left: Trigger = { ...task, state: 'paused', reason: 'The person who made it left the project' }
  expect(taskLook(left, options)).toMatchObject({
    madeBy: 'Someone who left',
    note: 'The person who made it left the project. Turn it on to take it over.',
    failed: false,
  })
  const held = taskLook(task, { ...options, paused: true })
  expect([held.state, taskBadge(held)?.label]).toEqual(['stopped', 'Last run failed'])
})
