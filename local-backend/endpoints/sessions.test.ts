import { statSync } from 'node:fs'
import { join } from 'node:path'
import { expect, test, vi } from 'vitest'
import { bot } from '#modules/bot/contract.ts'
import { channel } from '#modules/channel/contract.ts'
import { message } from '#modules/message/contract.ts'
import { server } from '#modules/server/contract.ts'
import { thread } from '#modules/thread/contract.ts'
import { trigger } from '#modules/trigger/contract.ts'
import type { SessionLine } from '../actors/sessions.ts'
import { eraseAccount } from '../modules/erase-account.ts'
import { bots } from '../places/places.ts'
import { addProject } from '../places/projects.ts'
import { uploads } from '../places/uploads.ts'
import { startTestBackend } from '../testing/test-backend.ts'

const { signUp, letIn, change, post, url, folder } = await startTestBackend()
const [ann, eve] = [await signUp('ann'), await signUp('eve')]
change(context =>
  addProject(context, { id: 'p-1', name: 'App', members: [{ id: ann.id, kind: 'person', rights: ['read', 'write'] }] }),
)

const ask = (command: string, body: object, person = ann) => post(`/orpc/session/${command}`, body, person.token)
async function linesOf(address: object, from = 0): Promise<SessionLine[]> {
  const text = await (await ask('events', { ...address, from })).text()
  return text
    .split('\n')
    .filter(Boolean)
    .map(line => JSON.parse(line))
}
const idles = async (address: object) =>
  vi.waitFor(async () => expect((await linesOf(address)).at(-1)).toMatchObject({ type: 'idle' }))

test('the coordinator writes its answer bit by bit, and makes a thread of a wish', async () => {
  const project = { projectId: 'p-1' }
  expect((await ask('start', project, eve)).status).toBe(403)
  expect((await ask('start', project)).status).toBe(200)
  const wish = { ...project, text: 'Fail at drawing', messageId: 'm-1' }
  for (const _ of [1, 2]) await ask('send', wish)
  await idles(project)
  const lines = await linesOf(project)
  expect(lines[0]).toMatchObject({ type: 'message', text: 'Fail at drawing', by: ann.id, files: [] })
  expect(lines.filter(({ type }) => type === 'message')).toHaveLength(1)
  const [delta] = lines.filter(({ type }) => type === 'delta')
  expect(lines.find(({ type }) => type === 'text')?.text).toContain(delta?.text)
  expect(await linesOf(project, lines.length - 1)).toHaveLength(1)
  expect(await ann.call(thread, 'list', project)).toMatchObject([{ title: 'Fail at drawing' }])
})

test('a message wakes a thread that rests, and only its project’s people follow it', async () => {
  const [known] = await ann.call(thread, 'list', { projectId: 'p-1' })
  const threadId = known?.id ?? ''
  const stateIs = (state: string) =>
    vi.waitFor(async () => expect(await ann.call(thread, 'get', { id: threadId })).toMatchObject({ state }))
  await stateIs('failed')
  const file = await fetch(`${url}/api/uploads?name=a.txt`, {
    method: 'POST',
    headers: { 'content-type': 'text/plain', authorization: `Bearer ${ann.token}` },
    body: 'hello',
  })
  const { key } = (await file.json()) as { key: string }
  await ask('send', { threadId, projectId: 'p-1', text: 'Again', messageId: 'm-2', files: [{ key, name: 'a.txt' }] })
  await stateIs('ready')
  const follow = (token: string) =>
    fetch(`${url}/streams/session/${threadId}?offset=-1`, { headers: { authorization: `Bearer ${token}` } })
  const lines = (await (await follow(ann.token)).json()) as SessionLine[]
  const message = lines.find(({ messageId }) => messageId === 'm-2')
  expect(message).toMatchObject({ files: [{ name: 'a.txt', type: 'text/plain', size: 5 }] })
  expect((await follow(eve.token)).status).toBe(403)
  const load = ({ token }: typeof ann) =>
    fetch(`${url}/api/uploads/${key}`, { headers: { authorization: `Bearer ${token}` } })
  expect([(await load(ann)).status, (await load(eve)).status]).toEqual([200, 404])
})

test('in a paused project nobody works, and what was said is done afterwards', async () => {
  const project = { projectId: 'p-1' }
  const repeat = { every: 'day', time: '09:00', timeZone: 'UTC' } as const
  const task = { placeId: 'p-1', kind: 'schedule', name: 'Recap', what: 'Sum up', repeat } as const
  const { id } = await ann.call(trigger, 'create', task)
  await ann.call(trigger, 'pause', { id })
  for (const text of ['Draw', 'Paint']) await ask('send', { ...project, text, messageId: text })
  // What waits is kept, but not again and again.
  const long = `${'a '.repeat(50_000)}?`
  const size = () => statSync(join(folder, 'data.jsonl')).size / long.length
  const atFirst = size()
  const [known] = await ann.call(thread, 'list', project)
  await ask('send', { threadId: known?.id, text: long, messageId: 'to a thread' })
  expect(size() - atFirst).toBeLessThan(1.5)
  for (const messageId of ['1', '2', '3', '4']) await ask('send', { ...project, text: long, messageId })
  expect(size() - atFirst).toBeLessThan(10)

  await ask('send', { ...project, text: ' ', messageId: 'only files' })
  await ask('restart', { ...project, text: 'Carry on', messageId: 'restart:p-1' })
  const titles = async () => (await ann.call(thread, 'list', project)).map(({ title }) => title).sort()
  await new Promise(resolve => setTimeout(resolve, 100))
  expect(await titles()).toEqual(['Fail at drawing'])

  await ann.call(trigger, 'turnOn', { id })
  await vi.waitFor(async () => expect((await linesOf(project)).at(-2)?.text).toMatch(/What should come of it/), 5000)
  expect(await titles()).toEqual(['Draw', 'Fail at drawing', 'Paint'])
})

test('what is sent to a project’s channel is said to its coordinator, who obeys those who may direct it', async () => {
  const { id: serverId } = await ann.call(server, 'create', { name: 'Pier', clientKey: 'p' })
  letIn(serverId, eve)
  const { id: projectId } = await ann.call(channel, 'create', { serverId, name: 'pier', kind: 'text' })
  const members = [
    { id: ann.id, kind: 'person' as const, rights: ['read' as const, 'write' as const] },
    { id: eve.id, kind: 'person' as const, rights: ['read' as const] },
  ]
  change(context => addProject(context, { id: projectId, name: 'Pier', members }))
  await eve.call(bot, 'create', { name: 'Robo', job: 'Helps', placeId: `server:${serverId}` })
  change(({ store, now }) =>
    uploads(store).put('map', { name: 'a.png', type: 'image/png', size: 5, by: ann.id, at: now }),
  )
  const attachments = [{ key: 'map/a.png', name: 'a.png' }]
  for (const person of [eve, ann]) {
    const text = `[@Robo](bot:1) said this to ${person.name}`
    await person.call(message, 'send', { placeId: `channel:${projectId}`, text, attachments })
  }
  await idles({ projectId })
  expect(await ann.call(thread, 'list', { projectId })).toMatchObject([{ title: '@Robo said this to ann' }])
  const pictures = (await linesOf({ projectId })).flatMap(({ by, files = [] }) => files.map(({ type }) => [by, type]))
  expect(pictures).toEqual([eve, ann].map(({ id }) => [id, 'image/png']))
})

test('a bot is made from what a person says, and changed the same way', async () => {
  await ann.call(server, 'create', { name: 'Club', clientKey: 'k' })
  const say = async (setup: object, text: string) => {
    await ask('start', { setup })
    await ask('send', { setup, text, messageId: text })
    await idles({ setup })
  }
  await say({ id: 's-1' }, 'Pick a movie')
  const [made] = (await ann.call(bot, 'list', {})).items
  expect(made).toMatchObject({ job: 'Pick a movie' })
  expect((await ask('send', { setup: { id: 's-1' }, text: 'x', messageId: 'x' }, eve)).status).toBe(404)
  const chatId = made?.placeId.replace('dm:', '')
  expect((await ask('start', { setup: { id: chatId } }, eve)).status).toBe(403)
  expect((await ask('start', { setup: { id: 's'.repeat(201) } })).status).toBe(400)

  const { items } = await ann.call(message, 'list', { placeId: `dm:${chatId}` })
  expect(items).toMatchObject([{ message: { kind: 'spawned', data: { setup: 's-1' } } }])
  const chat = { placeId: 'dm:s-1' } as const
  expect((await ann.call(message, 'list', chat)).items).toMatchObject([
    { message: { kind: 'text', text: 'Pick a movie' } },
    { message: { kind: 'bot' } },
  ])
  for (const [person, command] of [
    [eve, 'list'],
    [ann, 'send'],
  ] as const)
    await expect(person.call(message, command, { ...chat, text: 'x' })).rejects.toMatchObject({ code: 'NOT_FOUND' })

  await say({ id: 's-2', editing: { id: made?.id } }, 'Pick a book')
  expect((await ann.call(bot, 'list', {})).items).toMatchObject([{ id: made?.id, job: 'Pick a movie. Pick a book' }])
})

test('no bot is made for an account that was deleted meanwhile', async () => {
  const zoe = await signUp('zoe')
  const setup = { id: 's-3' }
  await ask('start', { setup }, zoe)
  await ask('send', { setup, text: 'Pick a doctor', messageId: 'm' }, zoe)
  change(context => eraseAccount(context, zoe.id, zoe.id))
  await vi.waitFor(() => expect(change(({ store }) => store.table('plays').get('bot setup s-3'))).toBeUndefined())
  expect(change(({ store }) => [...bots(store).values()].filter(({ makerId }) => makerId === zoe.id))).toEqual([])
})
