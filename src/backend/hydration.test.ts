import { afterEach, expect, test, vi } from 'vitest'
import { hydrateFromBootstrap } from './hydration.ts'
import { UNKNOWN_CURSOR } from './recent-message.ts'

const at = '2026-11-27T12:05:00.000Z'
const times = { createdAt: at, updatedAt: at }
const server = (id: string) => ({ id, placeId: `server:${id}`, name: id, ownerId: 'a1', archived: false, ...times })
const chat = { id: 'd1', placeId: 'dm:d1', members: [{ id: 'a1', kind: 'person' }], archived: false, ...times }
const account = {
  id: 'a1',
  authId: 'auth1',
  kind: 'person',
  email: 'ann@example.com',
  name: 'ann',
  status: 'online',
  autoIdle: true,
  dmPublic: false,
  isGuest: false,
  ...times,
}
const prefs = { muted: {}, levels: {}, prefs: [] }
const line = { id: 'm1', authorId: 'b1', authorKind: 'bot', authorName: 'Bo', text: 'hi', at }

afterEach(() => void vi.restoreAllMocks())

/** What a store holds after the answer was taken in. */
async function stored(answer: Record<string, unknown>) {
  const records: Record<string, number> = {}
  const views: Record<string, unknown> = {}
  let offsets: object | undefined
  await hydrateFromBootstrap(
    {
      saveRecords: async (collection, rows) => void (records[collection] = rows.length),
      setViews: async list => void Object.assign(views, Object.fromEntries(list.map(({ id, data }) => [id, data]))),
      setOffsets: async reached => void (offsets = reached),
    },
    answer,
  )
  return { records, views, offsets }
}

test('every list is there for each limit that screens ask with', async () => {
  const servers = Array.from({ length: 150 }, (_, number) => server(`s${number}`))
  const { records, views } = await stored({ servers: [...servers, { id: 'broken' }] })
  expect(records).toEqual({ 'server.Server': 150 })
  expect(Object.keys(views)).toHaveLength(153)
  expect(views).toMatchObject({
    'server.mine:{"limit":100}': { items: servers.slice(0, 100) },
    'server.mine:{"limit":50}': { items: servers.slice(0, 50) },
    'server.mine:{}': { items: servers.slice(0, 20) },
    'server.get:{"id":"s149"}': servers[149],
  })
})

test('takes the person, their chats and what they haven’t read', async () => {
  const entry = { placeId: 'dm:d1', unread: 2, mentions: 0, latestAt: at, level: 'all' }
  const notice = { messageId: 'm1', placeId: 'dm:d1', at, authorName: 'Bo', text: 'hi', kind: 'message' }
  const answer = { profile: account, prefs, dms: [chat], unread: [entry], notices: [notice] }
  expect(await stored(answer)).toEqual({
    records: { 'account.Account': 1, 'directChat.DirectChat': 1 },
    views: {
      'account.get:{"id":"a1"}': account,
      'account.getNotifyPrefs:{"id":"a1"}': prefs,
      'directChat.mine:{"limit":100}': { items: [chat] },
      'directChat.mine:{}': { items: [chat] },
      'readState.mine:{"limit":100}': { items: [entry] },
      'readState.notices:{}': { items: [notice] },
    },
    offsets: undefined,
  })
})

test('an empty list is known to be empty; one that can’t be read says nothing', async () => {
  const empty = await stored({ servers: [], recentMessages: { c1: [] } })
  expect(empty.records).toEqual({})
  expect(Object.keys(empty.views)).toHaveLength(4)

  const unreadable = { servers: [{ id: 's1' }], dms: 'none', recentMessages: { c1: [{}], '': [line] }, offsets: [] }
  expect(await stored(unreadable)).toEqual({ records: {}, views: {}, offsets: undefined })
  expect((await stored({ profile: { id: 'a1' }, prefs })).views).toEqual({
    'account.getNotifyPrefs:{"id":"a1"}': prefs,
  })
})

test('streams continue only from offsets that were reached', async () => {
  const offsets = { '/streams/user/a1': '7', '/streams/server/s1': '-1', '/streams/server/s2': '', x: 7, '': '7' }
  expect((await stored({ offsets })).offsets).toEqual({ '/streams/user/a1': '7' })
})

test('reads recent messages of the older, flat form too', async () => {
  const { views } = await stored({ recentMessages: { c1: [line, { ...line, authorKind: 'admin' }] } })
  const [bot, person] = ['bot', 'person'].map(kind => ({
    type: 'message',
    message: { placeId: 'channel:c1', author: { kind, id: 'b1' }, kind: kind === 'bot' ? 'bot' : 'text', text: 'hi' },
  }))
  expect(views).toMatchObject({ 'message.list:{"limit":50,"placeId":"channel:c1"}': { items: [bot, person] } })
  const rows = Object.values(views)
  expect((await stored({ recentMessages: { c1: Object(rows[0]).items } })).views).toEqual(views)
})

test('a full page of recent messages isn’t taken for all there are', async () => {
  const recentMessages = { c1: Array(50).fill(line), c2: Array(49).fill(line) }
  const pages = Object.values((await stored({ recentMessages })).views)
  expect(pages.map(page => Object(page).next)).toEqual([UNKNOWN_CURSOR, undefined])
})

test('a store that is full keeps nobody from signing in', async () => {
  const log = vi.spyOn(console, 'error').mockReturnValue()
  const full = () => Promise.reject(new Error('full'))
  await hydrateFromBootstrap({ saveRecords: full, setViews: full, setOffsets: full }, { profile: account })
  expect(log).toHaveBeenCalledTimes(2)
})
