import { expect, test, vi } from 'vitest'
import { checked } from '../runtime/checked.ts'
import { Failure, type Procedure } from '../runtime/procedure.ts'
import * as errors from '../session/sign-in-errors.ts'
import { accountRouter } from './account-router.ts'

const session = {
  token: vi.fn(async (): Promise<string | null> => null),
  enter: vi.fn(),
  isLocked: vi.fn(() => false),
  signIn: vi.fn(async () => {}),
  signUp: vi.fn(async () => {}),
  sendResetCode: vi.fn(async () => {}),
  resetWithEmailCode: vi.fn(async () => {}),
  guest: vi.fn(async () => {}),
  startBrowserSignIn: vi.fn(async () => 'opened' as const),
  signOut: vi.fn(async () => {}),
  signedInAccount: vi.fn(async () => null),
}
const send = vi.fn()
const router: Readonly<Record<string, Procedure>> = accountRouter(session, send)

function call(name: string, given?: unknown) {
  const procedure = router[name]
  const fail = (code: string) => {
    throw new Failure(code)
  }
  return procedure?.run({ input: procedure.input && checked(procedure.input, given), fail, stores: {} as never })
}

const login = { email: 'ada@example.com', password: 'secret', create: false }
const signUp = { ...login, create: true }
const reset = { email: login.email, code: '123', password: 'secret' }

test.each([
  ['signIn', login, 'signIn', errors.WrongLogin, 'WRONG'],
  ['signIn', login, 'signIn', errors.TooMany, 'LIMITED'],
  ['signIn', signUp, 'signUp', errors.NameTaken, 'TAKEN'],
  ['signIn', signUp, 'signUp', errors.EmailTaken, 'EMAIL_TAKEN'],
  ['signIn', signUp, 'signUp', errors.BadEmail, 'BAD_EMAIL'],
  ['signIn', signUp, 'signUp', errors.ShortPassword, 'SHORT'],
  ['signIn', signUp, 'signUp', Error, 'OFFLINE'],
  ['sendResetCode', login, 'sendResetCode', errors.BadEmail, 'BAD_EMAIL'],
  ['sendResetCode', login, 'sendResetCode', errors.TooMany, 'LIMITED'],
  ['resetWithEmailCode', reset, 'resetWithEmailCode', errors.BadCode, 'CODE'],
  ['resetWithEmailCode', reset, 'resetWithEmailCode', errors.ShortPassword, 'SHORT'],
  ['resetWithEmailCode', reset, 'resetWithEmailCode', errors.TooMany, 'OFFLINE'],
  ['signInWith', { provider: 'google' }, 'startBrowserSignIn', errors.SignInFailed, 'FAILED'],
  ['guest', undefined, 'guest', errors.TooMany, 'OFFLINE'],
  ['me', undefined, 'signedInAccount', Error, 'OFFLINE'],
  ['signOutEverywhere', undefined, 'signOut', Error, 'OFFLINE'],
] as const)('%s(%o) refused by %s', async (name, input, work, Refusal, code) => {
  session[work].mockRejectedValueOnce(new Refusal())
  await expect(call(name, input)).rejects.toEqual(new Failure(code))
  expect(send).not.toHaveBeenCalled()
})

test('the main window hears who comes and goes', async () => {
  await call('signInWith', { provider: 'discord' })
  expect(send).not.toHaveBeenCalled()
  session.startBrowserSignIn.mockResolvedValueOnce('signed-in' as never)
  await call('signInWith', { provider: 'discord' })
  await call('signOutEverywhere')
  expect(send.mock.calls).toEqual([[{ type: 'signed-in' }], [{ type: 'signed-out' }]])
})

test('a password that is too long never reaches the backend', () => {
  session.signIn.mockClear()
  expect(() => call('signIn', { ...login, password: 'x'.repeat(129) })).toThrow('password')
  expect(session.signIn).not.toHaveBeenCalled()
})
