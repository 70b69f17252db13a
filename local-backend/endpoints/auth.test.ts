import { expect, test } from 'vitest'
import { startTestBackend } from '../testing/test-backend.ts'

const { url, post, mails } = await startTestBackend()

const ann = { email: 'ann@example.com', username: 'ann', password: 'correct horse' }
const signUp = (fields: object) => post('/api/auth/sign-up/email', { ...ann, ...fields })
const signIn = (fields: object) => post('/api/auth/sign-in/email', { ...ann, ...fields })
const session = async (token = '') => {
  const answer = await fetch(`${url}/api/auth/get-session`, { headers: { authorization: `Bearer ${token}` } })
  return { status: answer.status, body: await answer.json() }
}

test('a person signs up, in and out, and tells bad tokens from good ones without a refusal', async () => {
  const created = await signUp({})
  const token = created.headers.get('set-auth-token') ?? ''
  expect(await session(token)).toMatchObject({ status: 200, body: { user: { username: 'ann', email: ann.email } } })

  const again = await signIn({ email: 'Ann@Example.com' })
  expect(again.headers.get('set-auth-token')).toBeTruthy()

  for (const _ of [1, 2]) expect((await post('/api/auth/sign-out', {}, token)).status).toBe(200)
  expect(await session(token)).toEqual({ status: 200, body: null })
})

test('only our own pages keep a session: a form on another site signs nobody in', async () => {
  const cookieFor = async (site: string) => {
    const request = { method: 'POST', headers: { 'sec-fetch-site': site }, body: JSON.stringify(ann) }
    return (await fetch(`${url}/api/auth/sign-in/email`, request)).headers.get('set-cookie')
  }
  expect([await cookieFor('same-origin'), await cookieFor('cross-site')]).toEqual([expect.any(String), null])
})

test.each([
  [signUp, { email: 'new@example.com' }, 400, 'USERNAME_IS_ALREADY_TAKEN'],
  [signUp, { username: 'bo' }, 422, 'USER_ALREADY_EXISTS_USE_ANOTHER_EMAIL'],
  [signUp, { username: '' }, 400, 'INVALID_USERNAME'],
  [signUp, { email: 'ann' }, 400, 'VALIDATION_ERROR'],
  [signUp, { password: 'short' }, 400, 'PASSWORD_TOO_SHORT'],
  [signIn, { password: 'another one' }, 401, 'INVALID_EMAIL_OR_PASSWORD'],
  [signIn, { email: 'ann' }, 400, 'INVALID_EMAIL'],
])('%o with %o is refused', async (ask, fields, status, code) => {
  const answer = await ask(fields)
  expect([answer.status, await answer.json()]).toMatchObject([status, { code }])
})

test('a mailed code sets a new password once, and ends the old sessions', async () => {
  const old = (await signIn({})).headers.get('set-auth-token') ?? ''
  await post('/api/auth/email-otp/request-password-reset', { email: ann.email })
  const otp = /\d{6}/.exec(mails.at(-1)?.text ?? '')?.[0]
  const reset = (code = otp) =>
    post('/api/auth/email-otp/reset-password', { email: ann.email, otp: code, password: 'battery staple' })

  expect((await reset('none')).status).toBe(400)
  expect((await reset()).status).toBe(200)
  expect((await reset()).status).toBe(400)
  expect((await session(old)).body).toBeNull()
  expect((await signIn({ password: 'battery staple' })).status).toBe(200)
  expect((await post('/api/auth/email-otp/request-password-reset', { email: 'nobody@example.com' })).status).toBe(200)
})

test('the provider’s page sends a one-time token back to this machine only', async () => {
  const page = await (await fetch(`${url}/sign-in/google?app=state-1`)).text()
  const person = /name="person" value="([^"]+)"/.exec(page)?.[1] ?? ''
  const choose = (back: string) =>
    fetch(`${url}/sign-in/google`, {
      method: 'POST',
      body: new URLSearchParams({ person, app: 'state-1', back }),
      redirect: 'manual',
    })

  expect((await choose('https://example.com/')).status).toBe(400)
  const target = new URL((await choose('http://127.0.0.1:99/signed-in')).headers.get('location') ?? '')
  expect(target.searchParams.get('app')).toBe('state-1')

  const token = target.searchParams.get('token')
  const first = await post('/api/auth/one-time-token/verify', { token })
  expect((await session(first.headers.get('set-auth-token') ?? '')).body).toMatchObject({ user: { username: 'ann' } })
  expect((await post('/api/auth/one-time-token/verify', { token })).status).toBe(400)
})
