import { expect, test } from 'vitest'
import { fakeHost } from './testing/fake-host.ts'
import { accountAdapter } from './account-adapter.ts'

const login = () => accountAdapter.signIn('ann@example.com', 'password', false)

test.each([
  ['signIn', 'WRONG', 'wrong', login],
  ['signIn', 'EMAIL_TAKEN', 'email-taken', login],
  ['signIn', 'OFFLINE', 'offline', login],
  ['sendResetCode', 'LIMITED', 'limited', () => accountAdapter.sendResetCode('ann@example.com')],
  ['resetWithEmailCode', 'CODE', 'code', () => accountAdapter.resetWithEmailCode('ann@example.com', '1', 'password')],
  ['signInWith', 'FAILED', 'failed', () => accountAdapter.signInWith('google')],
  ['guest', 'FAILED', 'offline', () => accountAdapter.guest()],
])('%s refused as %s fails with "%s"', async (_, code, word, call) => {
  fakeHost().call.mockResolvedValue({ ok: false, failure: { code, data: {} } })
  await expect(call()).rejects.toThrow(new Error(word))
})

test('a name goes along only when there is one', async () => {
  const { asked } = fakeHost()
  await login()
  await accountAdapter.signIn('ann@example.com', 'password', true, 'Ann')
  const sent = { email: 'ann@example.com', password: 'password' }
  expect(asked('account.signIn')).toStrictEqual([
    { ...sent, create: false },
    { ...sent, create: true, name: 'Ann' },
  ])
})
