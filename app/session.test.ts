import { existsSync } from 'node:fs'
import { mkdir, readFile, rm, writeFile } from 'node:fs/promises'
import { join } from 'node:path'
import { app, shell } from 'electron'
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { eventually } from '#core/testing/eventually.ts'
import { control } from '#standin'
import { startTestBackend } from '../local-backend/testing/test-backend.ts'
import { createSession } from './session.ts'
import * as errors from './session/sign-in-errors.ts'

const { url, fault, mails, signUp } = await startTestBackend()
await signUp('ann')

const file = join(app.getPath('userData'), 'session.bin')
const email = 'ann@example.com'
let session = createSession(url)

beforeEach(async () => {
  await rm(file, { force: true })
  session = createSession(url)
})
afterEach(() => vi.unstubAllEnvs())

test('a sign-in outlives the run, unreadable to others, until the person signs out', async () => {
  const changed = vi.fn()
  session.account.on('change', changed)
  await session.signIn(` ${email} `, 'password')
  const token = await session.token()
  expect(token).toBeTruthy()
  expect((await readFile(file)).includes(token ?? '')).toBe(false)

  const next = createSession(url)
  expect(await next.signedInAccount()).toEqual({ name: 'ann', email })
  await next.signOut()
  expect([await next.token(), await next.signedInAccount(), existsSync(file)]).toEqual([null, null, false])

  // The backend knows the token no longer, which is no reason to stay signed in.
  await session.signOut()
  expect(changed).toHaveBeenCalledTimes(2)
})

test('only an answer that says so means that nobody is signed in', async () => {
  const changed = vi.fn()
  await session.signIn(email, 'password')
  session.account.on('change', changed)
  fault({ path: '/api/auth/get-session', status: 503, body: {} })
  await expect(session.signedInAccount()).rejects.toThrow('503')
  expect(changed).not.toHaveBeenCalled()
  fault({ path: '/api/auth/get-session', status: 200, body: null })
  expect(await session.signedInAccount()).toBeNull()
  expect(changed).toHaveBeenCalledOnce()
})

test('what needs the session is done before it ends', async () => {
  let found: unknown
  session = createSession(url, async () => {
    found = await session.signedInAccount()
  })
  await session.signIn(email, 'password')
  await session.signOut()
  expect(found).toMatchObject({ email })
})

test('a new account gets the username that its typed name becomes', async () => {
  await session.signUp('zoe@example.com', ' Zoë D’Arc ', 'password')
  expect(await session.signedInAccount()).toEqual({ name: 'zoedarc', email: 'zoe@example.com' })
})

const signIn = () => session.signIn(email, 'password')
const create = () => session.signUp('new@example.com', 'new', 'password')
const sendCode = () => session.sendResetCode(email)
const reset = () => session.resetWithEmailCode(email, '123456', 'password')

test.each([
  [signIn, 401, '', errors.WrongLogin],
  [signIn, 400, 'INVALID_EMAIL', errors.WrongLogin],
  [signIn, 429, '', errors.TooMany],
  [signIn, 500, '', 'Sign-in failed: 500'],
  [create, 400, 'INVALID_EMAIL', errors.BadEmail],
  [create, 400, 'PASSWORD_TOO_SHORT', errors.ShortPassword],
  [create, 422, 'USER_ALREADY_EXISTS_ANYWHERE', errors.EmailTaken],
  [create, 400, 'INVALID_USERNAME', errors.NameTaken],
  [create, 401, '', 'Sign-up failed: 401'],
  [sendCode, 400, '', errors.BadEmail],
  [reset, 403, '', errors.BadCode],
  [reset, 400, 'PASSWORD_TOO_SHORT', errors.ShortPassword],
  [reset, 500, '', 'Reset failed: 500'],
])('%o refused with %i %s', async (work, status, code, refusal) => {
  fault({ path: '/api/auth/', status, body: { code } })
  await expect(work()).rejects.toThrow(refusal)
  expect(await session.token()).toBeNull()
})

test('a backend that never answers counts as out of reach', async () => {
  vi.spyOn(AbortSignal, 'timeout').mockReturnValueOnce(AbortSignal.timeout(10))
  fault({ path: '/api/auth/', delayMs: 60_000 })
  await expect(signIn()).rejects.toThrow('timeout')
})

test('a gateway that asks for a sign-in of its own says nothing of the password', async () => {
  vi.spyOn(globalThis, 'fetch').mockResolvedValueOnce(new Response('<h1>Sign in to this network</h1>', { status: 401 }))
  await expect(signIn()).rejects.toThrow('Failed to fetch')
})

test('an accepted sign-in without a session is a failure, and leaves nobody signed in', async () => {
  await session.signIn(email, 'password')
  fault({ path: '/api/auth/sign-in', status: 200, body: {} })
  await expect(signIn()).rejects.toThrow('sent no session')
  expect([await session.token(), existsSync(file)]).toEqual([null, false])
})

test('a mailed code sets a new password and signs in with it', async () => {
  await signUp('bob')
  await session.sendResetCode('bob@example.com')
  const code = /\d{6}/.exec(mails.at(-1)?.text ?? '')?.[0] ?? ''
  await session.resetWithEmailCode('bob@example.com', ` ${code} `, 'new password')
  expect(await session.signedInAccount()).toMatchObject({ name: 'bob' })
})

test('a guest gets the first name that is free, and no address', async () => {
  fault({ path: '/api/auth/sign-up', status: 422, times: 4 })
  await session.guest()
  expect(await session.signedInAccount()).toEqual({ name: expect.stringMatching(/^guest-\d{8}$/), email: null })

  fault({ path: '/api/auth/sign-up', status: 500 })
  await expect(session.guest()).rejects.toThrow('Guest sign-up failed: 500')
  fault({ path: '/api/auth/sign-up', status: 400, times: 5 })
  await expect(session.guest()).rejects.toThrow('every name was taken')
})

test('a locked keychain signs nobody out for good', async () => {
  await session.signIn(email, 'password')
  const [token, stored] = [await session.token(), await readFile(file)]

  const next = createSession(url)
  await writeFile(file, 'locked')
  expect([await next.token(), next.isLocked()]).toEqual([null, true])
  await expect(next.pageToken()).rejects.toThrow('keychain')
  await writeFile(file, stored)
  expect([await next.token(), next.isLocked()]).toEqual([token, false])

  const other = createSession(url)
  await writeFile(file, 'locked')
  expect(await other.token()).toBeNull()
  await other.guest()
  expect(await readFile(`${file}.unreadable`, 'utf8')).toBe('locked')
})

test('a sign-in that can’t be written holds for this run, and the page hears that once', async () => {
  vi.spyOn(console, 'error').mockReturnValue()
  await mkdir(`${file}.new`)
  await session.signIn(email, 'password')
  await rm(`${file}.new`, { recursive: true })
  expect([session.enter(), session.enter(), Boolean(await session.pageToken())]).toEqual(['unsaved', undefined, true])
})

const lacks = ['STANDIN_NO_ENCRYPTION']
if (process.platform === 'linux') lacks.push('STANDIN_NO_KEYRING')
test.each(lacks)('with %s a sign-in lasts for this run only', async lack => {
  vi.stubEnv(lack, '1')
  await session.signIn(email, 'password')
  expect([Boolean(await session.token()), existsSync(file)]).toEqual([true, false])
})

test('a developer’s own token is used until the sign-out, and never written', async () => {
  vi.stubEnv('QUORVEX_E2E_TOKEN', ' given ')
  expect([await session.token(), existsSync(file)]).toEqual(['given', false])
  await session.signOut()
  expect(await session.token()).toBeNull()
})

test('a spoilt device id is made anew', async () => {
  await writeFile(join(app.getPath('userData'), 'device-id'), '\0'.repeat(32))
  vi.resetModules()
  const { deviceId } = await import('./session/device-id.ts')
  expect(await deviceId()).toMatch(/^[\da-f]{32}$/)
})

test('the browser signs in the person who chose the newest sign-in', async () => {
  const opened = async () => {
    const count = control.do.state().links.length
    await eventually(() => expect(control.do.state().links.length).toBeGreaterThan(count))
    return new URL(control.do.state().links.at(-1) ?? '')
  }
  const [old, first] = [opened(), session.startBrowserSignIn('google')]
  const oldState = (await old).searchParams.get('app') ?? ''
  const [newest, second] = [opened(), session.startBrowserSignIn('discord')]
  const page = await newest
  expect(await first).toBe('replaced')
  expect(await session.finishBrowserSignIn('any', oldState)).toBe(false)

  const text = await (await fetch(page)).text()
  const person = /name="person" value="([^"]+)"[^>]*>Continue as ann/.exec(text)?.[1] ?? ''
  const form = { person, app: page.searchParams.get('app') ?? '', back: page.searchParams.get('back') ?? '' }
  const answer = await fetch(page, { method: 'POST', body: new URLSearchParams(form) }) // leads to the application
  expect([answer.status, await answer.text()]).toEqual([200, expect.stringContaining('<h1>Signed in</h1>')])
  expect(await second).toBe('signed-in')
  expect(await session.signedInAccount()).toMatchObject({ name: 'ann' })
})

test('who has signed in meanwhile isn’t replaced by a browser that comes back late', async () => {
  const open = vi.spyOn(shell, 'openExternal')
  const left = session.startBrowserSignIn('google')
  await eventually(() => expect(open).toHaveBeenCalled())
  const { searchParams } = new URL(open.mock.lastCall?.[0] ?? '')
  await session.signIn(email, 'password')
  const token = await session.token()
  const late = await fetch(`${searchParams.get('back')}?token=any&app=${searchParams.get('app')}`)
  expect([late.status, await left, await session.token()]).toEqual([400, 'replaced', token])
})

test('pages ask nothing for whoever has signed in before they have ended what was there', async () => {
  await session.signIn(email, 'password')
  expect(await session.pageToken()).toBe(await session.token())
  await session.signIn(email, 'password')
  await expect(session.pageToken()).rejects.toThrow()
  session.enter()
  expect(await session.pageToken()).toBe(await session.token())
})
