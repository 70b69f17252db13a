import { expect, test } from 'vitest'
import type { Ask } from '#modules/ask/data.ts'
import { type SetAsideChoice, setAsideUntil } from './set-aside-until.ts'
import { failingSources, waitingCount, waitingOnText } from './waiting.ts'

const cases: readonly (readonly [SetAsideChoice, string, Date | undefined])[] = [
  ['tomorrow', '', new Date(2026, 4, 4, 9)],
  ['next-week', '', new Date(2026, 4, 10, 9)],
  ['date', '2026-05-04', new Date(2026, 4, 4, 9)],
  ['date', '2026-05-03', undefined],
  ['date', '2026-05', undefined],
  ['date', '', undefined],
]
test.each(cases)('set aside late in the evening with %s "%s", it comes back at %s', (choice, day, until) => {
  expect(setAsideUntil(choice, day, new Date(2026, 4, 3, 23, 59))).toBe(until?.getTime())
})

test('a thread can be set aside until later in the morning', () => {
  const at = new Date(2026, 4, 3, 8)
  expect(setAsideUntil('date', '2026-05-03', at)).toBe(new Date(2026, 4, 3, 9).getTime())
})

const ask = (askedOf?: string, more: Partial<Ask> = {}) =>
  ({ state: 'waiting', placeId: 'p/thread/t', askedBy: { kind: 'thread', id: 't' }, askedOf, ...more }) as Ask

test('what waits for the viewer is counted, but for what is set aside', () => {
  const asks = [ask(), ask('me'), ask('you'), ask('me', { state: 'answered' })]
  const failed = { id: 'f', state: 'failed' } as const
  const aside = '2026-05-04T09:00:00.000Z'
  const now = Date.parse('2026-05-03T09:00:00.000Z')
  expect(waitingCount(asks, [failed, { id: 't', state: 'waiting' }], 'me', now)).toBe(3)
  expect(waitingCount(asks, [failed, { id: 't', state: 'waiting', asideUntil: aside }], 'me', now)).toBe(1)
})

test.each([
  [['a'], 'Waiting on Ann.'],
  [['a', 'b', 'a'], 'Waiting on Ann or Bo.'],
  [['a', 'b', 'x'], 'Waiting on Ann, Bo or someone else.'],
  [['a', 'me'], undefined],
  [['a', undefined], undefined],
  [[], undefined],
])('a thread that asked %j says "%s"', (people, text) => {
  const names: Readonly<Record<string, string>> = { a: 'Ann', b: 'Bo' }
  const options = { viewerId: 'me', canEdit: false, nameOf: (id: string) => names[id] }
  const asks = people.map(id => ask(id))
  expect(waitingOnText(asks, 'p/thread/t', options)).toBe(text)
  expect(waitingOnText(asks, 'p/thread/t', { ...options, canEdit: true })).toBe(text && `${text} You can answer too.`)
})

test('a read that failed after an earlier one isn’t missed', () => {
  expect(failingSources(true, [{ status: 'error', data: [] }])).toEqual(['threads'])
  expect(failingSources(false, [{ status: 'ready', data: [] }, { status: 'error' }])).toEqual(['waiting'])
})
