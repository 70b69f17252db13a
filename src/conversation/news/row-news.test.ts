import { expect, test } from 'vitest'
import type { RowMessage } from '../message-row/row-message.ts'
import { newsOfRow } from './row-news.ts'
import { textsOf } from './tell-news.ts'

const said: RowMessage = { id: 'm1', author: { name: 'Ana' }, authorId: 'ana', at: 0, text: 'Look **here**' }
const reply = { status: 'done', parts: [{ type: 'text', text: 'Two:\n- one\n- two' }], for: '', for_id: '' } as const
const approval = { type: 'approval', key: 'a1', what: 'deploy it', status: 'pending' } as const

test.each<[Partial<RowMessage>, string | undefined]>([
  [{}, 'Ana: Look here'],
  [{ mentionsMe: true }, 'Ana mentioned you: Look here'],
  [{ text: '', files: [{ url: '', name: 'map.pdf', type: '' }] }, 'Ana: map.pdf'],
  [{ authorId: 'me', mine: true }, 'Sent'],
  [{ authorId: 'me', mine: true, outgoing: 'sending' }, undefined],
  [{ pin: { by: 'Ana', messageId: 'm0' } }, 'Ana pinned a message'],
  [{ authorId: 'me', pin: { by: 'Mara', messageId: 'm0' } }, undefined],
  [{ reply }, 'Ana replied. Two: one. two'],
  [{ reply: { ...reply, status: 'error' } }, "Ana couldn't finish"],
  [{ reply: { ...reply, status: 'streaming' } }, undefined],
  [{ reply: { ...reply, status: 'streaming', parts: [approval] } }, 'Ana wants to: deploy it'],
])('of %j it is told: %s', (own, text) => expect(newsOfRow({ ...said, ...own }, 'me')?.words()).toBe(text))

test('many messages at once are counted, but for those to the person', () => {
  const news = ['a', 'b', 'c', 'd'].map(text => ({ key: text, words: () => text }))
  expect(textsOf(news.slice(1))).toEqual(['b', 'c', 'd'])
  expect(textsOf([...news, { key: 'e', words: () => 'e', is: 'to them' }])).toEqual(['5 new messages', 'e'])
})
