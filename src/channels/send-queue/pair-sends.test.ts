import { expect, test } from 'vitest'
import type { OutboxItem } from '#src/outbox/outbox-item.ts'
import { type ListedMessage, pairSends } from './pair-sends.ts'

const item = (key: string, own: Partial<OutboxItem> = {}): OutboxItem => ({
  key,
  sendKey: `${key}-sent`,
  scope: 'c1',
  payload: { text: 'ok', after: 10 },
  at: 20,
  state: 'sending',
  ...own,
})
const stored = (id: string, own: Partial<ListedMessage> = {}): ListedMessage => ({
  id,
  author_id: 'me',
  text: 'ok',
  created_at: 30,
  ...own,
})

test.each([
  {
    what: 'the same text sent twice makes two pairs, in order',
    items: [item('a'), item('b')],
    messages: [stored('m1'), stored('m2')],
    pairs: { m1: 'a', m2: 'b' },
  },
  {
    what: 'the answer says which message it is, and settles it',
    items: [item('a', { posted: 'm2' }), item('b')],
    messages: [stored('m1'), stored('m2')],
    pairs: { m1: 'b', m2: 'a' },
    settled: ['a'],
  },
  {
    what: 'with its key a message is found whatever its text, and another one with that text is not',
    items: [item('a')],
    messages: [stored('m1', { clientKey: 'phone' }), stored('m2', { clientKey: 'a-sent', text: 'OK' })],
    pairs: { m2: 'a' },
  },
  {
    what: 'somebody else’s words and older ones are no match',
    items: [item('a')],
    messages: [stored('m1', { author_id: 'ana' }), stored('m2', { created_at: 10 })],
    pairs: {},
  },
  {
    what: 'a refused message gives back what looked like it',
    items: [item('a', { state: 'failed' })],
    messages: [stored('m1')],
    before: { m1: 'a' },
    pairs: {},
  },
  {
    what: 'a lost one that turns up has arrived after all',
    items: [item('a', { state: 'failed', lost: true })],
    messages: [stored('m1')],
    pairs: { m1: 'a' },
    settled: ['a'],
  },
])('$what', ({ items, messages, before = {}, pairs, settled = [] }) => {
  const known = new Map(Object.entries(before).flatMap(([id, key]) => (key ? [[id, key] as const] : [])))
  const result = pairSends(items, messages, known, 'me')
  expect(Object.fromEntries(result.pairs)).toEqual(pairs)
  expect([...result.settled]).toEqual(settled)
})
