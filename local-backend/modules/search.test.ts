import { expect, test } from 'vitest'
import { channel } from '#modules/channel/contract.ts'
import type { ChatPlaceId } from '#modules/fields.ts'
import { message } from '#modules/message/contract.ts'
import { search } from '#modules/search/contract.ts'
import { server } from '#modules/server/contract.ts'
import { hasAll } from '../places/found-messages.ts'
import { addProject } from '../places/projects.ts'
import { startTestBackend } from '../testing/test-backend.ts'

const { signUp, letIn, change, post } = await startTestBackend()
const [ann, bo] = [await signUp('ann'), await signUp('bo')]
const { id: serverId } = await ann.call(server, 'create', { name: 'Garden club', clientKey: 'k' })
letIn(serverId, bo)
const place = async (name: string) => {
  const { id } = await ann.call(channel, 'create', { serverId, name, kind: 'text' })
  return `channel:${id}` as const
}
const [seeds, board] = [await place('Seeds'), await place('board')]
await ann.call(channel, 'configure', { id: board.slice(8), private: true })
const say = (placeId: ChatPlaceId, text: string, person = ann) => person.call(message, 'send', { placeId, text })
await say(seeds, 'Tulips for @bo, see https://example.com')
await say(seeds, 'More tulips', bo)
await say(board, 'Secret tulips')

const placeId = `server:${serverId}`
const texts = async (text: string, person = bo, more = {}) =>
  (await person.call(search, 'search', { placeId, text, ...more })).hits.map(hit => ('text' in hit ? hit.text : hit.id))

test('words and filters find what the person may read, newest first', async () => {
  expect(await texts('TULIPS')).toEqual(['More tulips', 'Tulips for @bo, see https://example.com'])
  expect(await texts('tulips', ann)).toHaveLength(3)
  for (const one of ['from:bo', 'tulips in:#seeds more', 'has:link mentions:@bo'])
    expect(await texts(one)).toHaveLength(1)
  expect(await texts('tulips before:yesterday')).toEqual([])
  expect(await texts('bo', bo, { kind: 'person' })).toEqual([bo.id])
  expect(await texts('boa', bo, { kind: 'place' })).toEqual([])
  await expect(texts('tulips', bo, { placeId: board })).rejects.toMatchObject({ code: 'NOT_FOUND' })
})

test('a project’s chat is searched as long as it can be read, and only for who reads it', async () => {
  const app = await place('App')
  const projectId = app.slice('channel:'.length)
  const members = [{ id: ann.id, kind: 'person' as const, rights: ['read' as const, 'write' as const] }]
  change(context => addProject(context, { id: projectId, name: 'App', members }))
  await post('/orpc/session/send', { projectId, text: 'Dig?', messageId: 'm-1' }, ann.token)
  await say(app, 'Dig deeper?')
  expect(await texts('dig', ann)).toEqual(['Dig deeper?', 'Dig?'])
  expect(await texts('dig')).toEqual(['Dig deeper?'])
  await ann.call(channel, 'archive', { id: projectId, serverId, archived: true })
  expect(await texts('dig', ann)).toHaveLength(2)
})

test.each([
  ['strasse zurich', 'Straße nach Zürich', true],
  ['für', 'fu\u0308r', true],
  ["don't", 'Don’t', true],
  ['ガ', 'カ', false],
  ['4008', '[@bo](person:4008)', false],
])('%s finds %s: %s', (words, text, isFound) => expect(hasAll(words.split(' '), text)).toBe(isFound))

test('days are those of the person’s time zone', async () => {
  // One of the two is always in another day than UTC.
  const zones = ['Pacific/Kiritimati', 'Pacific/Pago_Pago']
  const found = zones.map(async timeZone => {
    const day = new Intl.DateTimeFormat('sv', { timeZone }).format()
    return [await texts('more during:today', bo, { timeZone }), await texts(`more during:${day}`, bo, { timeZone })]
  })
  for (const answers of await Promise.all(found)) expect(answers).toEqual([['More tulips'], ['More tulips']])
  const utcDay = new Date().toISOString().slice(0, 10)
  const both = await Promise.all(zones.map(timeZone => texts(`more during:${utcDay}`, bo, { timeZone })))
  expect(both).toContainEqual([])
})

test('pages lead on and back, only within their own search', async () => {
  const read = (input: object) => ann.call(search, 'search', { placeId, text: 'tulips', limit: 2, ...input })
  const first = await read({})
  expect(first).toMatchObject({ words: ['tulips'], total: 3, page: 0, pages: 2 })
  const second = await read({ cursor: first.next })
  expect(second).toMatchObject({ hits: [{}], page: 1 })
  expect(await read({ cursor: second.previous })).toEqual(first)
  await expect(read({ cursor: first.next, text: 'roses' })).rejects.toMatchObject({ code: 'INVALID_CURSOR' })
})
