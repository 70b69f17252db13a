import { expect, test } from 'vitest'
import type { ChatPlaceId } from '#modules/fields.ts'
import type { ServerChannel } from '../directory/use-all-channels.ts'
import { summarizeUnread } from './dm-notices.ts'

const entry = (placeId: ChatPlaceId, minute: number, own = {}) => ({
  placeId,
  unread: 1,
  mentions: 0,
  latestAt: `2026-11-27T12:0${minute}:00.000Z`,
  level: 'all' as const,
  ...own,
})
const channel = (id: string, server: string): ServerChannel => ({
  _id: id,
  server_id: server,
  name: `${id}-name`,
  type: 'text',
  server_name: server,
})

test('of a thread only what names the person marks its server', () => {
  const inThread = { parentId: 'c1' }
  const channels = [channel('c1', 's1')]
  expect(summarizeUnread([entry('channel:t1', 1, inThread)], [], channels).rooms).toEqual([])
  const { rooms, latest } = summarizeUnread([entry('channel:t1', 1, { ...inThread, mentions: 1 })], [], channels)
  expect([rooms, latest.s1]).toMatchObject([['s1'], { channel_id: 'c1', thread: 't1' }])
})

test('what is unread belongs to its room, which shows the newest of it', () => {
  const notice = {
    messageId: 'm1',
    at: '2026-11-27T12:04:00.000Z',
    authorName: 'Ana',
    text: 'Hi',
    kind: 'message' as const,
  }
  const { latest, ...places } = summarizeUnread(
    [
      entry('channel:c1', 5),
      entry('channel:c2', 3, { unread: 0, mentions: 2 }),
      entry('dm:d1', 1),
      entry('channel:unlisted', 4),
      entry('channel:read', 2, { unread: 0 }),
    ],
    [{ ...notice, placeId: 'dm:d1' }],
    [channel('c1', 's1'), channel('c2', 's1'), channel('read', 's2')],
  )
  expect(places).toEqual({
    rooms: ['s1', 'dm:d1'],
    channels: ['c1', 'c2', 'unlisted'],
    all: ['c1', 'c2', 'd1', 'unlisted'],
    mentioned: ['c2'],
  })
  expect(latest).toEqual({
    s1: {
      channel_id: 'c1',
      channel: 'c1-name',
      author_id: '',
      author: 'Someone',
      text: '',
      at: Date.UTC(2026, 10, 27, 12, 5),
    },
    'dm:d1': {
      channel_id: 'd1',
      channel: null,
      author_id: '',
      author: 'Ana',
      text: 'Hi',
      at: Date.UTC(2026, 10, 27, 12, 4),
    },
  })
})
