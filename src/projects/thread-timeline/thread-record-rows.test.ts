import { expect, test } from 'vitest'
import type { Ask } from '#modules/ask/data.ts'
import type { Binding } from '#modules/binding/data.ts'
import type { Round } from '#modules/review/data.ts'
import { asksFromThread, interleaveRecords, threadRecordRows } from './thread-record-rows.ts'

const at = (minute: number) => `2026-05-03T08:0${minute}:00.000Z`
const ask = (id: string, askedBy: Ask['askedBy'], state: Ask['state'] = 'waiting') =>
  ({ id, askedBy, state, createdAt: at(3) }) as Ask

test('a thread’s records stand once, by time and then by key', () => {
  const own = ask('a', { kind: 'thread', id: 't' })
  const coordinators = ask('c', { kind: 'coordinator', id: 'p' })
  const party = { kind: 'thread', id: 't' }
  const other = { kind: 'thread', id: 'x' }
  const round = { id: 'r:1', threadId: 't', reportedAt: at(1) } as Round
  const message = { fromPlace: 'p', toPlace: 'p', text: '', actedFor: 'u', sentAt: at(2) }
  const binding: Binding = {
    kind: 'connectorOff',
    thingId: 'k',
    placeId: 'p/thread/t',
    attachedBy: 'u',
    attachedAt: at(3),
  }
  const rows = threadRecordRows({
    projectId: 'p',
    threadId: 't',
    asks: [own, ...asksFromThread('t', [{ ...own, state: 'answered' }, coordinators])],
    messages: [
      { ...message, id: 'm', from: other, to: party },
      { ...message, id: 'n', from: other, to: other },
    ],
    machineUses: [],
    backAt: at(0),
    bindings: [binding, { ...binding, kind: 'model', thingId: 'z' }],
    rounds: [round, round, { ...round, id: 'r:2', threadId: 'x' }],
  })
  expect(rows.map(({ key, kind }) => `${key} ${kind}`)).toEqual([
    'threadBack:t other',
    'review:r:1 other',
    'backgroundMessage:m other',
    'ask:a closed-ask',
    'connectorOff:k other',
  ])
})

test('records stand after messages of the same time; messages without a time stay together with those before', () => {
  const messages = [{ id: 'first' }, { id: '1', at: at(1) }, { id: '1+' }, { id: '3', at: at(3) }, { id: 'last' }]
  const records = [
    { id: 'r1', at: at(1) },
    { id: 'r2', at: at(2) },
  ]
  const runs = interleaveRecords(messages, records)
  expect(runs.map(run => (run.kind === 'chat' ? run.messages : run.rows).map(({ id }) => id))).toEqual([
    ['first', '1', '1+'],
    ['r1', 'r2'],
    ['3', 'last'],
  ])
})
