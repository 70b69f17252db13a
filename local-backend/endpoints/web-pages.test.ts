import { expect, test } from 'vitest'
import { channel } from '#modules/channel/contract.ts'
import { member } from '#modules/member/contract.ts'
import { message } from '#modules/message/contract.ts'
import { server } from '#modules/server/contract.ts'
import { definePage } from '../actors/outside-pages.ts'
import { startTestBackend } from '../testing/test-backend.ts'

const { url, signUp, letIn, change } = await startTestBackend()
const [ann, bo, cy] = [await signUp('ann'), await signUp('bo'), await signUp('cy')]
const { id: serverId } = await ann.call(server, 'create', { name: 'Garden <club>', clientKey: 'k' })
letIn(serverId, bo)

const get = (path: string, headers = {}) => fetch(url + path, { headers, redirect: 'manual' })

test('an invite’s link tells pages and people what it is for, until it ends', async () => {
  const { code } = await ann.call(member, 'makeInvite', { serverId })
  const preview = await get(`/i/${code}`, { accept: 'application/json, text/html' })
  expect(await preview.json()).toEqual({ id: serverId, name: 'Garden <club>', inviter: 'ann', members: 2 })
  const page = await (await get(`/i/${code}`)).text()
  expect(page).toContain('ann invited you to join Garden &#60;club&#62; on harborloom')
  expect(page).toContain(`quorvex://invite/${code}`)
  await ann.call(member, 'revokeInvite', { serverId })
  expect((await get(`/i/${code}`)).status).toBe(404)
})

test('only a public server has a page', async () => {
  expect((await get(`/s/${serverId}`)).status).toBe(404)
  await ann.call(server, 'setVisibility', { id: serverId, visibility: 'public' })
  expect(await (await get(`/s/${serverId}`)).text()).toContain('Garden &#60;club&#62; on harborloom')
})

test('somebody else’s page does its work once, and leads back', async () => {
  const done: string[] = []
  const paying = definePage('test payment', ({ what }: { what: string }) => ({
    title: 'Pay',
    text: what,
    button: 'Pay',
    press: () => (done.push(what), { paid: '1' }),
  }))
  const page = change(context => paying.open(context, { what: 'Ten credits' }, `${url}/plan/return`))
  expect(await (await fetch(page)).text()).toContain('Ten credits')
  const pay = () => fetch(page, { method: 'POST', redirect: 'manual' })
  expect((await pay()).headers.get('location')).toBe(`${url}/plan/return?paid=1`)
  expect((await pay()).status).toBe(404)
  expect(done).toEqual(['Ten credits'])
})

test('a file is for those who see its place, whole or in part, and goes with its message', async () => {
  const [general] = (await ann.call(channel, 'list', { serverId })).items
  const placeId = `channel:${general?.id}` as const
  const as = ({ token }: typeof ann, more = {}) => ({ headers: { authorization: `Bearer ${token}`, ...more } })
  const add = (person: typeof ann) =>
    fetch(`${url}/api/uploads?name=a.txt&placeId=${placeId}`, { method: 'POST', ...as(person), body: 'Hello' })
  expect((await add(cy)).status).toBe(403)
  const { key } = await (await add(ann)).json()
  const file = `${url}/api/uploads/${key}%2Fa.txt`
  const status = async (person: typeof ann) => (await fetch(file, as(person))).status
  expect(await status(cy)).toBe(404)
  const part = await fetch(file, as(bo, { range: 'bytes=1-3' }))
  expect([part.status, part.headers.get('content-range'), await part.text()]).toEqual([206, 'bytes 1-3/5', 'ell'])

  const attachments = [{ key: `${key}/a.txt`, name: 'a.txt' }]
  const { id } = await ann.call(message, 'send', { placeId, text: 'Look', attachments })
  expect([await status(bo), await status(cy)]).toEqual([200, 404])
  await ann.call(message, 'remove', { id })
  expect(await status(bo)).toBe(404)
  await expect(bo.call(message, 'send', { placeId, text: 'Look again', attachments })).rejects.toThrow()
})
