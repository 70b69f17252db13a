import { expect, test } from 'vitest'
import type { Round } from '#modules/review/data.ts'
import type { Firing } from '#modules/trigger/data.ts'
import { backgroundMessageLook, type NamedParty } from './background-message-look.ts'
import { failedRunLook } from './failed-run-look.ts'
import { orderReviewRounds, reviewRoundLook } from './review-round-look.ts'

const here = { id: 'p', name: 'Tide' }
const coordinator: NamedParty = { kind: 'coordinator', id: 'p', name: 'Tide', project: here }
const thread: NamedParty = { kind: 'thread', id: 't1', name: 'Fix the map', project: here }
const other: NamedParty = { ...coordinator, id: 'q', name: 'Shore', project: { id: 'q', name: 'Shore' } }
const links = { projectLink: (id: string) => `/${id}`, threadLink: (id: string) => `/threads/${id}` }
const none = new Set<string>()
const some = new Set(['m'])

const shore = { name: 'Shore', href: '/q' }
test.each([
  ['a message to a thread', coordinator, thread, {}, 'Sent a message to', { name: 'Fix the map', href: '/threads/t1' }],
  ['a message to the project itself', thread, coordinator, {}, 'Sent a message to', { name: 'Tide', quiet: true }],
  ['a message to elsewhere', coordinator, other, { answered: some }, 'Sent a message to', shore],
  ['an answer to elsewhere', coordinator, other, { answers: some }, 'Answered', shore],
  ['a message from elsewhere', other, thread, {}, 'Message from', shore],
  ['an answer from elsewhere', other, thread, { answers: some }, 'Answer from', shore],
])('%s is told', (_, from, to, sets, lead, actor) => {
  const look = backgroundMessageLook({ id: 'm', from, to }, 'p', links, { answers: none, answered: none, ...sets })
  expect(look).toEqual({ lead, actor })
})

test('a message to elsewhere waits for its answer', () =>
  expect(backgroundMessageLook({ id: 'm', from: coordinator, to: other }, 'p', links)).toMatchObject({
    state: 'No\u{a0}answer\u{a0}yet',
  }))

test('messages between other projects don’t show', () =>
  expect(backgroundMessageLook({ id: 'm', from: other, to: other }, 'p', links)).toBeUndefined())

const firing = { id: 'f', kind: 'schedule', outcome: 'failed', what: 'Recap', at: '2026-05-03T09:00:00Z' } as Firing
const words = 'Send 500 finds over the slowest connection and say how it went'

test.each<[Partial<Firing>, object | undefined]>([
  [{}, { line: 'Didn’t run: Recap.', state: 'Error', why: 'It didn’t run.' }],
  [{ name: ` ${words}\n now` }, { line: 'Didn’t run: Send 500 finds over the slowest connection and say how it….' }],
  [{ name: 'x'.repeat(70) }, { line: `Didn’t run: ${'x'.repeat(60)}….` }],
  [
    { why: 'The person who made it left the project.' },
    { line: 'Didn’t run: Recap. Mara set it up and has left the project.', state: 'Paused' },
  ],
  [{ why: 'The person who made it left the project' }, { why: 'The person who made it left the project' }],
  [{ outcome: 'skipped' }, undefined],
])('a run with %j', (fields, look) => {
  const shown = failedRunLook({ ...firing, ...fields }, 'Mara')
  if (look) expect(shown).toMatchObject(look)
  else expect(shown).toBeUndefined()
})

const round = {
  id: 'r:1',
  number: 7,
  reviewThreadId: 't2',
  outcome: 'passed',
  findings: [],
  reportedAt: '1',
} as unknown as Round
const finding = { number: 1, size: 'design', severity: 'high', path: 'src/a', startLine: 3, text: 'Why?' } as const

test('a review says what it found', () => {
  expect(reviewRoundLook(round, links.threadLink)).toMatchObject({
    title: { ref: '#7', href: '/threads/t2' },
    state: 'Nothing found',
    summary: 'Nothing to change. The review read the latest push and found no problems.',
  })
  const findings: Round['findings'] = [finding, { number: 2, size: 'small', text: 'Typo' }]
  expect(reviewRoundLook({ ...round, outcome: 'findings', findings }, links.threadLink)).toMatchObject({
    state: '2\u{a0}findings',
    findings: [{ label: 'high · src/a:3 · Needs a decision' }, { label: '' }],
    summary: '',
  })
})

test('a round that is read twice shows once, as it was read last', () => {
  const later = { ...round, id: 'r:2', reportedAt: '2' }
  expect(orderReviewRounds([later, round, { ...round, number: 8 }])).toEqual([{ ...round, number: 8 }, later])
})
