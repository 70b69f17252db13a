import { expect, test } from 'vitest'
import { account } from '#modules/account/contract.ts'
import { bot } from '#modules/bot/contract.ts'
import { channel } from '#modules/channel/contract.ts'
import { member } from '#modules/member/contract.ts'
import { message } from '#modules/message/contract.ts'
import { server } from '#modules/server/contract.ts'
import type { Server } from '#modules/server/data.ts'
import { accountEndpoints } from '#src/backend/account-endpoints.ts'
import { accounts } from '../people/accounts.ts'
import { saveAccount } from '../places/acquaintances.ts'
import { servers } from '../places/places.ts'
import { startTestBackend, type Person } from '../testing/test-backend.ts'

const { url, post, change, mails, signUp, letIn } = await startTestBackend()
const ann = await signUp('ann')
const guest = await signUp('guest-1234', 'guest-1234@guests.invalid')

let isGuest = true
/** The pages' own calls, with the token that the main process adds. */
const as = ({ token }: Person) =>
  accountEndpoints({
    baseUrl: () => url,
    fetch(address, init) {
      const headers = new Headers(init.headers)
      headers.set('authorization', `Bearer ${token}`)
      return fetch(address, { ...init, headers })
    },
    isGuest: () => isGuest,
    reauth: async () => void (isGuest = (await profile()).isGuest),
  })
const mailedCode = () => /\d{6}/.exec(mails.at(-1)?.text ?? '')?.[0]
const profile = () => guest.call(account, 'get', { id: guest.id })

test('a guest becomes a person with an address, and verifies it', async () => {
  const claim = (email: string, name: string, password = 'password') => as(guest).claim(email, name, password)
  await expect(as(guest).verifyEmail()).rejects.toThrow('no-email')
  await expect(claim('gus@example.com', 'Ann')).rejects.toThrow('taken')
  await expect(claim('ann@example.com', 'Gus')).rejects.toThrow('email-taken')
  await expect(claim('gus@example.com', '!?')).rejects.toThrow('bad-name')
  await expect(claim('gus@example.com', 'Gus', 'short')).rejects.toThrow('short')
  await claim('gus@example.com', 'Gús')
  isGuest = true // as after a lost answer
  await claim('gus@example.com', 'Gús')
  expect(await profile()).toMatchObject({ name: 'gus', displayName: 'Gús', isGuest: false })

  await as(guest).verifyEmail()
  await expect(as(guest).verifyEmail('none')).rejects.toThrow('code')
  await as(guest).verifyEmail(mailedCode())
  expect(await profile()).toHaveProperty('emailVerifiedAt')
  for (const _ of [1, 2, 3, 4]) await as(guest).verifyEmail()
  await expect(as(guest).verifyEmail()).rejects.toThrow('limited')
})

test('a code confirms only the address that it was sent to', async () => {
  const eve = await signUp('eve')
  await as(eve).verifyEmail()
  const code = mailedCode()
  const { authId } = await eve.call(account, 'get', { id: eve.id })
  await eve.call(account, 'upsert', { authId, name: 'eve', email: 'boss@company.example' })
  await expect(as(eve).verifyEmail(code)).rejects.toThrow('code')
})

test('an admin helps somebody without an address back in', async () => {
  const { id } = await ann.call(server, 'create', { name: 'Garden club', clientKey: 'k' })
  const old = await signUp('old', 'old@accounts.invalid')
  for (const person of [old, guest]) letIn(id, person)
  await expect(as(ann).makeResetCode(id, old.id)).rejects.toThrow("You can't make a reset code for them.")
  change(context => {
    const known = accounts(context.store).get(old.id)
    if (known) saveAccount(context, { ...known, isGuest: false }, 'upserted')
  })
  await expect(as(guest).makeResetCode(id, old.id)).rejects.toThrow("You can't make a reset code for them.")
  await expect(as(ann).makeResetCode(id, guest.id)).rejects.toThrow('They have an email on their account')

  const scout = await ann.call(bot, 'create', { name: 'Scout', job: 'Help', placeId: `server:${id}` })
  await expect(as(ann).makeResetCode(id, scout.id)).rejects.toThrow("You can't make a reset code for them.")

  const setAdmin = (on: boolean) => ann.call(member, 'setRole', { serverId: id, memberId: guest.id, role: 'admin', on })
  const ban = async () =>
    change(context => {
      const known = accounts(context.store).get(guest.id)
      if (known) saveAccount(context, { ...known, bannedAt: context.now }, 'banUpdated')
    })
  for (const end of [() => setAdmin(false), ban]) {
    await setAdmin(true)
    const { code: former } = await as(guest).makeResetCode(id, old.id)
    await end()
    await expect(as(old).resetPassword(former, 'battery staple')).rejects.toThrow('code')
  }

  const { code: first } = await as(ann).makeResetCode(id, old.id)
  const { code } = await as(ann).makeResetCode(id, old.id)
  await expect(as(old).resetPassword(first, 'battery staple')).rejects.toThrow('code')
  await expect(as(old).resetPassword(code, 'short')).rejects.toThrow('short')
  const email = await as(old).resetPassword(code.toLowerCase().replaceAll('-', ' '), 'battery staple')
  expect((await post('/api/auth/sign-in/email', { email, password: 'battery staple' })).status).toBe(200)
  await expect(as(old).resetPassword(code, 'battery staple')).rejects.toThrow('code')
})

test('an account is deleted with its password, once its servers are handed on', async () => {
  const bo = await signUp('bo')
  const made = await bo.call(server, 'create', { name: 'Bo’s', clientKey: 'k' })
  const { id } = made
  letIn(id, ann)
  const [general] = (await bo.call(channel, 'list', { serverId: id })).items
  const sent = await bo.call(message, 'send', { placeId: `channel:${general?.id}`, text: 'Bye' })
  const confirm = { confirm: 'DELETE', password: 'password' }
  expect(await as(bo).deleteAccount({ check: true })).toMatchObject({ proof: 'password', servers: [{ name: 'Bo’s' }] })
  const close = (closed?: Server['closed']) => change(({ store }) => servers(store).put(id, { ...made, closed }))
  close({ at: made.createdAt, by: ann.id, reason: 'Spam' })
  await expect(as(bo).deleteAccount(confirm)).rejects.toMatchObject({ servers: [{ name: 'Bo’s' }] })
  close()
  await bo.call(server, 'offerOwnership', { id, to: ann.id })
  await ann.call(server, 'answerOwnership', { id, accept: true })
  await expect(as(bo).deleteAccount({ ...confirm, password: 'wrong' })).rejects.toThrow("That password doesn't match.")
  await as(bo).deleteAccount(confirm)

  expect((await post('/api/auth/sign-in/email', { email: 'bo@example.com', password: 'password' })).status).toBe(401)
  expect(await ann.call(message, 'get', { id: sent.id })).toMatchObject({ text: 'Bye', authorName: 'Deleted user' })
  // Whoever looks at the server's members sees each of these changes.
  const news = await fetch(`${url}/streams/server/${id}`, { headers: { authorization: `Bearer ${ann.token}` } })
  const items: { topic: string; event: string; payload: { memberId: string } }[] = await news.json()
  const aboutMembers = items.filter(({ topic }) => topic === `servers:${id}:members`)
  expect(aboutMembers.map(({ event, payload }) => [event, payload.memberId])).toEqual([
    ['roleChanged', bo.id],
    ['roleChanged', ann.id],
    ['left', bo.id],
  ])
})
