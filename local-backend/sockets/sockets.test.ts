import { once } from 'node:events'
import * as decoding from 'lib0/decoding'
import * as encoding from 'lib0/encoding'
import { expect, test, vi } from 'vitest'
import { WebSocket } from 'ws'
import { readSyncMessage, writeSyncStep1, writeUpdate } from 'y-protocols/sync'
import { Doc, encodeStateAsUpdate, XmlElement } from 'yjs'
import { account } from '#modules/account/contract.ts'
import { bot } from '#modules/bot/contract.ts'
import { channel } from '#modules/channel/contract.ts'
import { member } from '#modules/member/contract.ts'
import { presence } from '#modules/presence/contract.ts'
import { server } from '#modules/server/contract.ts'
import { liveTexts, passOnText } from '../places/live-texts.ts'
import { addProject } from '../places/projects.ts'
import { beginWalk } from '../places/walks.ts'
import { joinSocket } from '../testing/socket-guest.ts'
import { startTestBackend, type Person } from '../testing/test-backend.ts'

const { url, post, signUp, letIn, change } = await startTestBackend()
const [ann, bo, cy] = [await signUp('ann'), await signUp('bo'), await signUp('cy')]
const { id: serverId } = await ann.call(server, 'create', { name: 'Garden club', clientKey: 'k' })
letIn(serverId, bo)
const [general] = (await ann.call(channel, 'list', { serverId })).items
const scopeId = `channel:${general?.id}`

const join = (path: string, who: Person) => joinSocket(url, path, who)

test('people in a room see each other’s pointers, and what bots point at', async () => {
  const room = `/presence/${encodeURIComponent(scopeId)}`
  expect(await (await join(room, cy)).closed).toBe(4003)
  const first = await join(room, ann)
  first.say('presence.cursor', { x: 0.5, y: 0.25 })
  await ann.call(presence, 'setAnchor', { scopeId, botKey: 'scout', name: 'Scout', target: 'message:m-1' })

  const second = await join(room, bo)
  const cursor = await second.hear('presence.cursor')
  expect(cursor).toMatchObject({ userId: ann.id, name: 'ann', x: 0.5, y: 0.25 })
  expect(await second.hear('presence.anchor')).toMatchObject({ id: 'scout', target: 'message:m-1' })

  const heardByNext = async () => {
    const next = await join(room, bo)
    await next.hear('presence.anchor')
    return next.heard.map(({ type }) => type)
  }
  const block = { id: ann.id, blockedId: bo.id }
  await ann.call(account, 'block', block)
  expect(await heardByNext()).toEqual(['presence.anchor'])
  await ann.call(account, 'unblock', block)
  expect(await heardByNext()).toEqual(['presence.cursor', 'presence.anchor'])
  vi.useFakeTimers({ toFake: ['Date'], now: Date.now() + 4000 }) // the pointer rests
  expect(await heardByNext()).toEqual(['presence.anchor'])
  vi.useRealTimers()

  second.say('presence.bot', { name: 'Scout', x: 1, y: 1 })
  expect(await first.hear('presence.cursor')).toMatchObject({ bot: true, name: 'Scout' })
  first.leave()
  expect(await second.hear('presence.away')).toEqual({ type: 'presence.away', id: cursor.id })
})

test('a follower gets what the leader’s newest window shows, and nothing private', async () => {
  const path = `/follow/${encodeURIComponent(`user:${ann.id}`)}`
  expect(await (await join(path, cy)).closed).toBe(4003)
  const follower = await join(path, bo)
  expect(await follower.hear('follow.status')).toMatchObject({ live: false })

  const [old, leader] = [await join(path, ann), await join(path, ann)]
  expect(await leader.hear('follow.followers')).toMatchObject({ followers: [{ id: bo.id, name: 'bo' }] })
  leader.say('follow.claim')
  await leader.hear('follow.requestSnapshot')
  const place = { kind: 'channel', serverId, channelId: general?.id }
  const shown = { seq: 1, place, route: '/channels/s1', layout: { thread: 't' }, ui: [] }
  leader.say('follow.snapshot', shown)
  expect(await follower.hear('follow.snapshot')).toMatchObject({ ...shown, leaderName: 'ann' })
  old.say('follow.snapshot', { ...shown, route: '/elsewhere' })
  leader.say('follow.snapshot', { seq: 2, place: { kind: 'private' }, route: '', layout: {}, ui: [] })
  expect(await follower.hear('follow.private')).toMatchObject({ leaderName: 'ann' })

  const secret = await ann.call(channel, 'create', { serverId, name: 'secret', kind: 'text', private: true })
  leader.say('follow.snapshot', { ...shown, seq: 3, place: { ...place, channelId: secret.id }, step: 'Offer' })
  const isPrivate = ({ type }: { type: string }) => type === 'follow.private'
  await vi.waitFor(() => expect(follower.heard.filter(isPrivate)).toHaveLength(2))
  expect(await (await join(path, bo)).hear('follow.status')).toEqual({
    type: 'follow.status',
    live: true,
    leaderName: 'ann',
  })
  leader.say('follow.ui', { seq: 4, change: { component: 'input', key: 'value', value: 'what nobody may read' } })
  leader.say('follow.snapshot', { ...shown, seq: 5 })
  await vi.waitFor(() => expect(follower.heard).toContainEqual(expect.objectContaining({ seq: 5 })))
  expect(follower.heard.flatMap(({ seq }) => seq ?? [])).toEqual([1, 5])

  leader.say('follow.kick', { followerId: bo.id })
  expect(await follower.closed).toBe(4000)
  await vi.waitFor(async () => expect(await old.hear('follow.followers')).toMatchObject({ followers: [] }))
})

test('a bot leads from the screen of whom it shows around, and from no other', async () => {
  const { id: botId } = await ann.call(bot, 'create', { name: 'Scout', job: 'Show people around', placeId: scopeId })
  const walk = { placeId: scopeId, botId, personId: ann.id, askId: 'a-1', show: 'The garden' }
  change(context => beginWalk(context, walk))
  const lead = (person: Person) => join(`/follow/${encodeURIComponent(`bot:${botId}`)}?role=leader`, person)
  expect(await (await lead(ann)).hear('follow.followers')).toMatchObject({ followers: [] })
  expect(await (await lead(bo)).closed).toBe(4003)
})

/** A window's side of a shared document. */
async function write(who: Person, path: string) {
  const doc = new Doc()
  const guest = await join(path, who)
  const send = (write: (encoder: encoding.Encoder) => void) => {
    const encoder = encoding.createEncoder()
    write(encoder)
    guest.say('yjs.sync', { data: Buffer.from(encoding.toUint8Array(encoder)).toString('base64') })
  }
  send(encoder => writeSyncStep1(encoder, doc))
  const words = () => {
    for (const { type, data } of guest.heard.splice(0)) {
      if (type !== 'yjs.sync') continue
      const decoder = decoding.createDecoder(Buffer.from(String(data), 'base64'))
      readSyncMessage(decoder, encoding.createEncoder(), doc, undefined)
    }
    return doc.getXmlFragment('default').toJSON()
  }
  const add = (name: string) => {
    doc.getXmlFragment('default').push([new XmlElement(name)])
    send(encoder => writeUpdate(encoder, encodeStateAsUpdate(doc)))
  }
  return { ...guest, words, add }
}

test('a shared document reaches all who have it open, stays, and is written by editors only', async () => {
  change(context => {
    const members = [
      { id: ann.id, kind: 'person' as const, rights: ['read' as const, 'write' as const] },
      { id: bo.id, kind: 'person' as const, rights: ['read' as const] },
    ]
    addProject(context, { id: 'p-1', name: 'Pier', members })
  })
  const path = `/docs/${encodeURIComponent('doc:p-1:o-1')}`
  const editor = await write(ann, path)
  expect(await editor.hear('doc.meta')).toMatchObject({ canWrite: true, seeded: false, user: { name: 'ann' } })
  const reader = await write(bo, path)
  editor.add('one')
  await vi.waitFor(() => expect(reader.words()).toBe('<one></one>'))
  reader.add('two')
  await reader.hear('doc.readonly')
  editor.leave()
  reader.leave()
  await Promise.all([editor.closed, reader.closed])

  const pass = (text: string) => change(context => passOnText(context, { projectId: 'p-1', id: 'o-1' }, text))
  pass('An agent *wrote* this')
  const later = await write(ann, path)
  expect(await later.hear('doc.meta')).toMatchObject({ seeded: true })
  const said = '<paragraph>An agent <italic>wrote</italic> this</paragraph>'
  // The rules of the text are read first.
  await vi.waitFor(() => expect(later.words()).toBe(said), { timeout: 10_000 })

  pass(`${'- '.repeat(5000)}x`) // nested without end
  await vi.waitFor(() => expect(change(({ store }) => liveTexts(store).size)).toBe(0))
  expect(later.words()).toBe(said)
  pass('Short')
  await vi.waitFor(() => expect(later.words()).toBe('<paragraph>Short</paragraph>'))
})

test('a conversation that can’t begin or be kept harms no other', async () => {
  await once(new WebSocket(`${url.replace('http', 'ws')}/presence/%zz`), 'error')
  const endless = await write(ann, `/docs/doc:p-1:${'o'.repeat(300)}`)
  endless.add('one')
  await vi.waitFor(() => expect(endless.words()).toBe('<one></one>'))
  endless.leave()
  await endless.closed
  expect(await (await join(`/presence/${scopeId}`, cy)).closed).toBe(4003)
})

test('whoever is put out hears no more, though they say nothing', async () => {
  change(context => addProject(context, { id: general?.id ?? '', name: 'General', members: [] }))
  letIn(serverId, cy)
  const rooms = [`/presence/${scopeId}`, `/follow/user:${ann.id}`, `/docs/doc:${general?.id}:o-1`]
  const guests = await Promise.all(rooms.map(room => join(room, cy)))
  await ann.call(member, 'remove', { serverId, memberId: cy.id })
  expect(await Promise.all(guests.map(guest => guest.closed))).toEqual([4003, 4003, 4003])
})

test('whoever signs out hears no more', async () => {
  const dee = await signUp('dee')
  letIn(serverId, dee)
  const rooms = [`/presence/${scopeId}`, `/follow/user:${ann.id}`]
  const guests = await Promise.all(rooms.map(room => join(room, dee)))
  const other = await join(`/presence/${scopeId}`, ann)
  await post('/api/auth/sign-out', {}, dee.token)
  expect(await Promise.all(guests.map(guest => guest.closed))).toEqual([4003, 4003])
  other.leave()
  expect(await other.closed).toBe(1005)
})
