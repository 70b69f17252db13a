import { afterAll, expect, test, vi } from 'vitest'
import { account } from '#modules/account/contract.ts'
import { server } from '#modules/server/contract.ts'
import { operators } from '../people/accounts.ts'
import { startTestBackend } from '../testing/test-backend.ts'
import { eraseAccount } from './erase-account.ts'

const { signUp, letIn, change, url } = await startTestBackend()
const [ann, bo, cy] = [await signUp('ann'), await signUp('bo'), await signUp('cy')]
change(({ store }) => operators(store).put(cy.id, true))
afterAll(() => vi.useRealTimers())

const found = async (name: string, more = {}) => {
  const { id } = await ann.call(server, 'create', { name, clientKey: name, ...more })
  letIn(id, bo)
  return id
}

test('one key makes one server, and pages of the own servers come oldest first', async () => {
  const id = await found('One')
  expect(await found('One')).toBe(id)
  await found('Two')
  await found('Three')
  const first = await bo.call(server, 'mine', { limit: 2 })
  const second = await bo.call(server, 'mine', { limit: 2, cursor: first.next })
  expect([...first.items, ...second.items].map(({ name }) => name)).toEqual(['One', 'Two', 'Three'])
  expect(second.next).toBeUndefined()
  await expect(ann.call(server, 'mine', { cursor: first.next })).rejects.toMatchObject({ code: 'INVALID_CURSOR' })
})

test('a member may read a server, its admin change it, and only its owner delete it', async () => {
  const id = await found('Rights')
  const rename = (name: string) => bo.call(server, 'rename', { id, name })
  await expect(rename('Mine')).rejects.toMatchObject({ code: 'FORBIDDEN' })
  letIn(id, bo, ['admin'])
  expect(await rename('Ours')).toMatchObject({ name: 'Ours' })
  await expect(bo.call(server, 'archive', { id, archived: true })).rejects.toMatchObject({ code: 'FORBIDDEN' })

  await ann.call(server, 'archive', { id, archived: true })
  await expect(bo.call(server, 'get', { id })).rejects.toMatchObject({ code: 'NOT_FOUND' })
  await ann.call(server, 'archive', { id, archived: false })
  const { items } = await ann.call(server, 'auditLog', { id })
  const since = `${items[0]?.at.slice(0, 19)}Z`
  expect((await ann.call(server, 'auditLog', { id, since })).items).toContainEqual(items[0])
  expect(items.map(({ byName, detail }) => [byName, detail?.action])).toEqual([
    ['ann', 'unarchived'],
    ['ann', 'archived'],
    ['bo', 'renamed'],
  ])
})

test('a server changes hands within seven days', async () => {
  const id = await found('Handed on')
  const offer = () => ann.call(server, 'offerOwnership', { id, to: bo.id })
  await offer()
  vi.useFakeTimers({ toFake: ['Date'], now: Date.now() + 7 * 24 * 3_600_000 + 1000 })
  const take = () => bo.call(server, 'answerOwnership', { id, accept: true })
  await expect(take()).rejects.toMatchObject({ code: 'TRANSFER_EXPIRED', status: 410 })
  await offer()
  expect(await take()).toMatchObject({ ownerId: bo.id })
  await expect(offer()).rejects.toMatchObject({ code: 'FORBIDDEN' })
})

test('the directory lists what an operator let in', async () => {
  const id = await found('Roses')
  await expect(ann.call(server, 'askListing', { id })).rejects.toMatchObject({ code: 'INVALID_STATE' })
  await ann.call(server, 'setVisibility', { id, visibility: 'public' })
  await ann.call(server, 'setDescription', { id, description: 'All about roses' })
  await ann.call(server, 'setRules', { id, rules: 'Be kind.' })
  expect(await ann.call(server, 'askListing', { id })).toMatchObject({ listing: 'asked' })
  const list = { id, listed: true, reason: 'Fits' }
  await expect(ann.call(server, 'setListing', list)).rejects.toMatchObject({ code: 'FORBIDDEN' })
  await cy.call(server, 'setListing', list)
  expect((await cy.call(server, 'directory', { search: 'about ROSES' })).items).toMatchObject([{ id }])
  expect((await cy.call(server, 'directory', { search: 'tulips' })).items).toEqual([])

  const business = await found('Company', { kind: 'business' })
  const open = ann.call(server, 'setVisibility', { id: business, visibility: 'public' })
  await expect(open).rejects.toMatchObject({ code: 'INVALID_STATE' })
})

test('emoji have one name in a server, and keep their former ones', async () => {
  const id = await found('Emoji')
  const { id: emojiId } = await ann.call(server, 'createEmoji', { id, name: 'party', key: 'k' })
  await expect(ann.call(server, 'createEmoji', { id, name: 'Party', key: 'k' })).rejects.toMatchObject({
    code: 'NAME_TAKEN',
  })
  await expect(ann.call(server, 'createEmoji', { id, name: 'a b', key: 'k' })).rejects.toMatchObject({
    code: 'INVALID_EMOJI',
  })
  await ann.call(server, 'renameEmoji', { id, emojiId, name: 'confetti' })
  expect(await bo.call(server, 'listEmoji', { id })).toMatchObject([{ name: 'confetti', former: ['party'] }])
})

test('images go with what showed them', async () => {
  const id = await found('Pictures')
  const eve = await signUp('eve')
  const as = ({ token }: typeof ann) => ({ headers: { authorization: `Bearer ${token}`, 'content-type': 'image/png' } })
  const upload = async (person: typeof ann): Promise<string> => {
    const sent = await fetch(`${url}/api/uploads?name=a.png`, { method: 'POST', body: 'png', ...as(person) })
    return (await sent.json()).key
  }
  const [emoji, avatar] = [await upload(ann), await upload(eve)]
  const { id: emojiId } = await ann.call(server, 'createEmoji', { id, name: 'party', key: `${emoji}/a.png` })
  await eve.call(account, 'setProfile', { id: eve.id, avatar: `${avatar}/a.png` })

  const load = async (key: string) => (await fetch(`${url}/api/uploads/${key}%2Fa.png`, as(bo))).status
  const shown = async () => [await load(emoji), await load(avatar)]
  expect(await shown()).toEqual([200, 200])
  await ann.call(server, 'removeEmoji', { id, emojiId })
  change(context => eraseAccount(context, eve.id, eve.id))
  expect(await shown()).toEqual([404, 404])
})
