import { z } from '#core/zod.ts'
import { MAX_EMAIL_LENGTH, MAX_PASSWORD_LENGTH, MAX_USERNAME_LENGTH } from '#src/lib/account-limits.ts'
import type { Command } from '#bridge/command.ts'
import { defineRouter } from '../runtime/procedure.ts'
import type { DesktopSession } from '../session.ts'
import { Refused } from '../session/sign-in-errors.ts'
import { procedure } from './procedure.ts'

const email = z.string().min(1).max(MAX_EMAIL_LENGTH)
const password = z.string().min(1).max(MAX_PASSWORD_LENGTH)
const noData = z.object({})

const SIGN_IN = {
  TAKEN: noData,
  EMAIL_TAKEN: noData,
  BAD_EMAIL: noData,
  WRONG: noData,
  SHORT: noData,
  LIMITED: noData,
  OFFLINE: noData,
}
const SEND_CODE = { BAD_EMAIL: noData, LIMITED: noData, OFFLINE: noData }
const RESET = { CODE: noData, SHORT: noData, OFFLINE: noData }
const BROWSER = { FAILED: noData, OFFLINE: noData }

/** Passes the code of a refusal on. What the procedure doesn't declare counts as being offline. */
const passOn =
  <Codes extends { readonly OFFLINE: unknown }>(codes: Codes, fail: (code: keyof Codes & string) => never) =>
  (error: unknown): never => {
    const isDeclared = (code: string): code is keyof Codes & string => Object.hasOwn(codes, code)
    return fail(error instanceof Refused && isDeclared(error.code) ? error.code : 'OFFLINE')
  }

type Session = Omit<DesktopSession, 'account' | 'deviceId' | 'finishBrowserSignIn' | 'pageToken'>

/** Signing in and out; `send` reaches the main window. */
export const accountRouter = (session: Session, send: (command: Command) => void) =>
  defineRouter({
    signedIn: procedure
      .errors({ LOCKED: noData })
      .handler(async ({ fail }) => (await session.token()) !== null || (session.isLocked() && fail('LOCKED'))),
    enter: procedure.handler(() => session.enter()),

    signIn: procedure
      .input(z.object({ email, name: z.string().max(MAX_USERNAME_LENGTH).optional(), password, create: z.boolean() }))
      .errors(SIGN_IN)
      .handler(({ input: { email, name = '', password, create }, fail }) => {
        const work = create ? session.signUp(email, name, password) : session.signIn(email, password)
        return work.catch(passOn(SIGN_IN, fail))
      }),

    sendResetCode: procedure
      .input(z.object({ email }))
      .errors(SEND_CODE)
      .handler(({ input, fail }) => session.sendResetCode(input.email).catch(passOn(SEND_CODE, fail))),

    resetWithEmailCode: procedure
      .input(z.object({ email, code: z.string().min(1).max(20), password }))
      .errors(RESET)
      .handler(({ input: { email, code, password }, fail }) =>
        session.resetWithEmailCode(email, code, password).catch(passOn(RESET, fail)),
      ),

    signInWith: procedure
      .input(z.object({ provider: z.enum(['discord', 'google']) }))
      .errors(BROWSER)
      .handler(async ({ input, fail }) => {
        const outcome = await session.startBrowserSignIn(input.provider).catch(passOn(BROWSER, fail))
        // Otherwise the browser comes back by a link, or a newer sign-in has taken over.
        if (outcome === 'signed-in') send({ type: 'signed-in' })
      }),

    guest: procedure.errors({ OFFLINE: noData }).handler(({ fail }) => session.guest().catch(() => fail('OFFLINE'))),

    signOut: procedure.handler(() => session.signOut()),

    me: procedure
      .errors({ OFFLINE: noData })
      .handler(({ fail }) => session.signedInAccount().catch(() => fail('OFFLINE'))),

    signOutEverywhere: procedure.errors({ OFFLINE: noData }).handler(async ({ fail }) => {
      await session.signOut().catch(() => fail('OFFLINE'))
      send({ type: 'signed-out' })
    }),
  })
