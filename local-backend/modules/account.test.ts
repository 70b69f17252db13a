import { expect, test } from 'vitest'
import { account } from '#modules/account/contract.ts'
import { operators } from '../people/accounts.ts'
import { saveAccount } from '../places/acquaintances.ts'
import { startTestBackend } from '../testing/test-backend.ts'

const { signUp, change, url } = await startTestBackend()
const [ann, bo] = [await signUp('ann'), await signUp('bo')]

test('people change their own profile only, and null takes a value off', async () => {
  const set = (fields: object, person = ann) => person.call(account, 'setProfile', { id: ann.id, ...fields })
  await expect(set({ displayName: 'Boss' }, bo)).rejects.toMatchObject({ code: 'FORBIDDEN', status: 403 })
  await set({ displayName: 'Ann', avatar: 'first' })
  const { account: changed, replacedAvatar } = await set({ displayName: null, avatar: 'second' })
  expect([changed.displayName, changed.avatar, replacedAvatar]).toEqual([undefined, 'second', 'first'])
  expect((await set({ status: 'idle' })).account).toMatchObject({ avatar: 'second', status: 'idle' })

  const { authId } = changed
  const takeOver = { authId, name: 'ann', email: 'bo@example.com' }
  await expect(ann.call(account, 'upsert', takeOver)).rejects.toMatchObject({ code: 'EMAIL_TAKEN' })
  change(context => saveAccount(context, { ...changed, emailVerifiedAt: context.now }, 'verified'))
  const moved = await ann.call(account, 'upsert', { ...takeOver, email: 'new@example.com', kind: 'bot' })
  expect(moved.kind).toBe('person')
  expect(moved).not.toHaveProperty('emailVerifiedAt')
})

test('an address is told to its owner alone', async () => {
  const { email, ...found } = (await bo.call(account, 'lookup', { name: 'bo' })) ?? {}
  expect(email).toBe('bo@example.com')
  expect(await ann.call(account, 'get', { id: bo.id })).toEqual({
    ...found,
    email: expect.stringMatching(/\.invalid$/),
  })
})

test('a mute ends, stays or is lifted, and leaves the level alone', async () => {
  const set = (choice: object) => ann.call(account, 'setNotifyPref', { id: ann.id, target: 'channel:c1', ...choice })
  const prefs = () => ann.call(account, 'getNotifyPrefs', { id: ann.id })
  await set({ muteMinutes: null })
  expect(await prefs()).toMatchObject({ muted: { c1: /^9999/ }, levels: {} })
  await set({ level: 'mentions' })
  expect(await prefs()).toMatchObject({ muted: { c1: /^9999/ }, levels: { c1: 'mentions' } })
  await set({ muteMinutes: 0 })
  expect(await prefs()).toMatchObject({ muted: {}, levels: { c1: 'mentions' } })
  await expect(bo.call(account, 'getNotifyPrefs', { id: ann.id })).rejects.toMatchObject({ code: 'FORBIDDEN' })
})

test('an operator’s ban signs a person out', async () => {
  const ban = { id: bo.id, banned: true, reason: 'spam' }
  await expect(ann.call(account, 'setBan', ban)).rejects.toMatchObject({ code: 'FORBIDDEN' })
  change(({ store }) => operators(store).put(ann.id, true))
  expect(await ann.call(account, 'setBan', ban)).toMatchObject({ banReason: 'spam' })
  const own = await fetch(`${url}/streams/user/${bo.id}`, { headers: { authorization: `Bearer ${bo.token}` } })
  expect(own.status).toBe(401)
})
