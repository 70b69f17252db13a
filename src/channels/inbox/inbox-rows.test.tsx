import { expect, test } from 'vitest'
import type { Item } from '#modules/inbox/data.ts'
import type { ChatNativeDm } from '#src/places/directory/direct-chat.ts'
import type { ServerChannel } from '#src/places/directory/use-all-channels.ts'
import { mentionRows, unreadRows } from './inbox-rows.ts'

const at = '2026-11-27T12:00:00.000Z'
const time = Date.parse(at)
const authorOf = (_: string, name: string) => ({ name })
const chats = [{ id: 'd1', user: { id: 'ana', name: 'ana' } }] as unknown as ChatNativeDm[]
const channels = [{ _id: 'c1', server_id: 's1', name: 'general', server_name: 'Harbour' }] as ServerChannel[]

test('a mention names its place and opens its message', () => {
  const mention = (thingId: string, placeId: string, kind: Item['kind'] = 'mention'): Item => ({
    userId: 'me',
    key: thingId,
    kind,
    title: 'A title',
    placeId,
    thingId,
    at,
    state: 'open',
  })
  const items = [
    mention('m1', 'channel:c1'),
    mention('m2', 'dm:d1'),
    mention('m3', 'dm:gone'),
    mention('m4', 'channel:unknown'),
    { ...mention('m5', 'channel:a-thread'), parentId: 'c1' },
    mention('a1', 'p1/thread/t1', 'ask'),
  ]
  const notice = { messageId: 'm1', placeId: 'channel:c1', kind: 'mention', at, authorName: 'Ana', text: 'Hi' } as const
  const messages = new Map([['m2', { authorName: 'Ben' }]])
  const rows = mentionRows(items, { notices: [notice], messages, channels, chats, authorOf })
  expect(rows.map(({ author, text, channel }) => [author.name, text, channel])).toEqual([
    ['Ana', 'Hi', 'general · Harbour'],
    ['Ben', 'A title', '@ana'],
    ['Mention', 'A title', 'Direct message'],
    ['Mention', 'A title', undefined],
    ['Mention', 'A title', 'general · Harbour'],
  ])
  expect(rows[0]?.target).toEqual({ room: 's1', channelId: 'c1', message: { id: 'm1', at: time } })
  expect(rows[1]?.target).toEqual({ room: 'dm:d1', channelId: 'd1', message: { id: 'm2', at: time } })
  expect(rows[3]?.target).toEqual({ placeId: 'channel:unknown', messageId: 'm4' })
  expect(rows[4]?.target).toMatchObject({ room: 's1', channelId: 'c1', thread: 'a-thread' })
})

test('each place with something unread has one row, the newest first', () => {
  const line = { author_id: '' as const, author: 'Ana', text: 'Hi' }
  const latest = {
    s1: { ...line, channel_id: 'c1', channel: 'general', at: 1 },
    'dm:gone': { ...line, channel_id: 'gone', channel: null, at: 2 },
    s2: { ...line, channel_id: 'c9', channel: 'left', at: 3 },
  }
  const notices = { rooms: ['s1', 'dm:gone', 's2', 'dm:d1'], channels: [], all: [], mentioned: [], latest }
  const rows = unreadRows(notices, { servers: [{ id: 's1', name: 'Harbour' }], chats, authorOf })
  expect(rows.map(({ key, channel, dm }) => [key, channel, dm])).toEqual([
    ['dm:gone', 'Direct message', true],
    ['s1', 'general · Harbour', false],
  ])
  expect(rows[1]?.target).toEqual({ room: 's1', channelId: 'c1' })
})
