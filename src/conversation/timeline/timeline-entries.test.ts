import { expect, test } from 'vitest'
import type { Ask } from '#modules/ask/data.ts'
import type { BackgroundMessage } from '#modules/background-message/data.ts'
import type { Mirror } from '#modules/mirror/data.ts'
import type { Thread } from '#modules/thread/data.ts'
import type { Firing } from '#modules/trigger/data.ts'
import { askEntries, threadBackEntries, timelineRowKeys } from './timeline-entries.ts'

const minute = (number: number) => `2026-05-03T08:0${number}:00.000Z`
const ask = (id: string, at: number, kind = 'thread') =>
  ({ id, askedBy: { kind, id: 'x' }, createdAt: minute(at) }) as Ask
const message = (id: string, at: number, to: string) =>
  ({ id, from: { kind: 'coordinator', id: 'p' }, to: { kind: to, id: 'x' }, sentAt: minute(at) }) as BackgroundMessage
const firing = (id: string, kind: string, outcome: string) => ({ id, kind, outcome, at: minute(4) }) as Firing
const mirror = {
  state: 'closed',
  theirs: 'github:tide/app',
  linkedBy: 'u1',
  unlinkedBy: 'u2',
  branches: [{ name: 'main', state: 'paused', pause: { reason: 'protected' } }],
  createdAt: minute(0),
  updatedAt: minute(9),
} as unknown as Mirror

test('a project’s timeline holds what concerns its people, once and in order', () => {
  const entries = timelineRowKeys(
    [ask('b', 2), ask('a', 2), ask('b', 2), ask('hidden', 1)],
    [message('m1', 1, 'thread'), message('m2', 1, 'coordinator')],
    [{ kind: 'ask', id: 'hidden' }],
    [firing('f1', 'schedule', 'failed'), firing('f2', 'schedule', 'skipped'), firing('f3', 'pullRequest', 'failed')],
    mirror,
  )
  expect(entries.map(({ id }) => id)).toEqual([
    `|linked|github:tide/app|u1|${minute(0)}`,
    'm1',
    'a',
    'b',
    'f1',
    `|unlinked|github:tide/app|u2|${minute(9)}`,
  ])
  expect(timelineRowKeys([], [])).toEqual([])
})

test('a channel shows only what bots asked', () =>
  expect(askEntries([ask('b', 3, 'bot'), ask('x', 1), ask('a', 2, 'bot')])).toMatchObject([{ id: 'b' }, { id: 'a' }]))

test('threads show when they came back', () => {
  const row = (id: string, backAt?: string) => ({ id, record: { backAt } as Thread })
  const rows = [row('b', minute(2)), row('never'), row('broken', 'soon'), row('a', minute(2)), row('c', minute(1))]
  expect(threadBackEntries(rows).map(({ id }) => id)).toEqual(['c', 'a', 'b'])
})
