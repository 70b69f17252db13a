import { expect, test, vi } from 'vitest'
import { accountEndpoints } from './account-endpoints.ts'

type Endpoints = ReturnType<typeof accountEndpoints>

/** The endpoints of a backend that gives one answer to everything. */
function answering(status: number, body: unknown = {}, isGuest = () => true) {
  const text = typeof body === 'string' ? body : JSON.stringify(body)
  const fetch = vi.fn(async (_url: string, _init: { body?: unknown }) => new Response(text, { status }))
  const reauth = vi.fn(async () => {})
  const endpoints = accountEndpoints({ baseUrl: () => 'https://backend', isGuest, fetch, reauth })
  const sent = () => fetch.mock.calls.map(([url, { body }]) => [url, typeof body === 'string' && JSON.parse(body)])
  return { endpoints, reauth, sent }
}

test.each<[(endpoints: Endpoints) => Promise<unknown>, string, object, number]>([
  [it => it.claim(' a@b.c ', ' Ann ', ' pw '), '/api/claim', { email: 'a@b.c', name: ' Ann ', password: ' pw ' }, 1],
  [it => it.addEmail(' a@b.c '), '/api/email', { email: 'a@b.c' }, 0],
  [it => it.verifyEmail(), '/api/verify', {}, 0],
  [it => it.verifyEmail('123'), '/api/verify', { code: '123' }, 1],
  [it => it.deleteAccount({ check: true }), '/api/delete-account', { check: true }, 0],
  [it => it.makeResetCode('s1', 'm1'), '/api/reset-link', { serverId: 's1', memberId: 'm1' }, 0],
  [it => it.resetPassword('123', 'pw'), '/api/reset', { code: '123', password: 'pw' }, 0],
])('%s posts to %s', async (call, path, body, reauths) => {
  const { endpoints, sent, reauth } = answering(200)
  await call(endpoints)
  expect(sent()).toEqual([[`https://backend${path}`, body]])
  expect(reauth).toHaveBeenCalledTimes(reauths)
})

test('answers what the screens show', async () => {
  const check = { proof: 'code', servers: [{ name: 'Docs' }] }
  expect(await answering(200, check).endpoints.deleteAccount({ check: true })).toEqual(check)
  expect(await answering(200, { ok: true }).endpoints.deleteAccount({ send: true })).toBeUndefined()
  expect(await answering(200, { code: '42' }).endpoints.makeResetCode('s1', 'm1')).toEqual({ code: '42' })
  expect(await answering(200, { email: 'a@b.c' }).endpoints.resetPassword('1', 'pw')).toBe('a@b.c')
})

test.each<[number, unknown, (endpoints: Endpoints) => Promise<unknown>, string]>([
  [409, { code: 'NAME_TAKEN' }, it => it.claim('a@b.c', 'ann', 'pw'), 'taken'],
  [409, { code: 'constructor' }, it => it.claim('a@b.c', 'ann', 'pw'), 'offline'],
  [502, '<html>', it => it.claim('a@b.c', 'ann', 'pw'), 'offline'],
  [409, { code: 'HAS_EMAIL' }, it => it.addEmail('a@b.c'), 'email-taken'],
  [429, { code: 'RATE_LIMITED' }, it => it.verifyEmail(), 'limited'],
  [409, { code: 'HAS_EMAIL' }, it => it.resetPassword('1', 'pw'), 'has-email'],
  [400, { code: 'CONFIRM' }, it => it.deleteAccount({ confirm: 'no' }), 'Type DELETE to confirm.'],
  [400, { code: 'CONFIRM', message: 'Not now.' }, it => it.deleteAccount({ confirm: 'no' }), 'Not now.'],
  [502, '<html>', it => it.deleteAccount({ confirm: 'no' }), "Can't reach harborloom."],
  [500, { code: 'HAS_EMAIL' }, it => it.makeResetCode('s1', 'm1'), 'offline'],
  [403, { code: 'HAS_EMAIL' }, it => it.makeResetCode('s1', 'm1'), 'They have an email'],
  [403, '<html>', it => it.makeResetCode('s1', 'm1'), "You can't make a reset code for them."],
])('%s %j: %s fails with “%s”', async (status, body, call, message) => {
  const { endpoints, reauth } = answering(status, body)
  await expect(call(endpoints)).rejects.toThrow(message)
  expect(reauth).not.toHaveBeenCalled()
})

test('names the servers that keep an account from being deleted', async () => {
  const servers = [{ name: 'Docs' }]
  const { endpoints } = answering(409, { code: 'OWNS_SERVERS', servers })
  await expect(endpoints.deleteAccount({ confirm: 'DELETE' })).rejects.toMatchObject({ servers })
})

test('takes a refused claim as done only when a guest has become somebody by it', async () => {
  const claim = (isGuest: () => boolean) =>
    answering(409, { code: 'INVALID' }, isGuest).endpoints.claim('a@b.c', 'ann', 'pw')
  await expect(claim(() => false)).rejects.toThrow('invalid')
  const guest = vi.fn(() => false).mockReturnValueOnce(true)
  await expect(claim(guest)).resolves.toBeUndefined()
})
