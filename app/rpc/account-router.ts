import { z } from '#core/zod.ts'
import { MAX_EMAIL_LENGTH, MAX_PASSWORD_LENGTH, MAX_USERNAME_LENGTH } from '#src/lib/account-limits.ts'
import type { Command } from '#bridge/command.ts'
import { defineRouter } from '../runtime/procedure.ts'
import type { DesktopSession } from '../session.ts'
import {
  BadCode,
  BadEmail,
  EmailTaken,
  NameTaken,
  ShortPassword,
  SignInFailed,
  TooMany,
  WrongLogin,
} from '../session/sign-in-errors.ts'
import { procedure } from './procedure.ts'

const email = z.string().min(1).max(MAX_EMAIL_LENGTH)
const password = z.string().min(1).max(MAX_PASSWORD_LENGTH)
const noData = z.object({})

type Session = Omit<DesktopSession, 'account' | 'deviceId' | 'finishBrowserSignIn'>

/** Signing in and out; `send` reaches the main window. */
export const accountRouter = (session: Session, send: (command: Command) => void) =>
  defineRouter({
    signedIn: procedure.handler(async () => (await session.token()) !== null),

    signIn: procedure
      .input(z.object({ email, name: z.string().max(MAX_USERNAME_LENGTH).optional(), password, create: z.boolean() }))
      .errors({
        OFFLINE: noData,
        TAKEN: noData,
        EMAIL_TAKEN: noData,
        BAD_EMAIL: noData,
        WRONG: noData,
        SHORT: noData,
        LIMITED: noData,
      })
      .handler(({ input: { email, name = '', password, create }, fail }) => {
        const work = create ? session.signUp(email, name, password) : session.signIn(email, password)
        return work.catch((error: unknown) => {
          if (error instanceof NameTaken) return fail('TAKEN')
          if (error instanceof EmailTaken) return fail('EMAIL_TAKEN')
          if (error instanceof BadEmail) return fail('BAD_EMAIL')
          if (error instanceof WrongLogin) return fail('WRONG')
          if (error instanceof ShortPassword) return fail('SHORT')
          return fail(error instanceof TooMany ? 'LIMITED' : 'OFFLINE')
        })
      }),

    sendResetCode: procedure
      .input(z.object({ email }))
      .errors({ OFFLINE: noData, BAD_EMAIL: noData, LIMITED: noData })
      .handler(({ input, fail }) =>
        session.sendResetCode(input.email).catch((error: unknown) => {
          if (error instanceof BadEmail) return fail('BAD_EMAIL')
          return fail(error instanceof TooMany ? 'LIMITED' : 'OFFLINE')
        }),
      ),

    resetWithEmailCode: procedure
      .input(z.object({ email, code: z.string().min(1).max(20), password }))
      .errors({ OFFLINE: noData, CODE: noData, SHORT: noData })
      .handler(({ input: { email, code, password }, fail }) =>
        session.resetWithEmailCode(email, code, password).catch((error: unknown) => {
          if (error instanceof BadCode) return fail('CODE')
          return fail(error instanceof ShortPassword ? 'SHORT' : 'OFFLINE')
        }),
      ),

    signInWith: procedure
      .input(z.object({ provider: z.enum(['discord', 'google']) }))
      .errors({ FAILED: noData, OFFLINE: noData })
      .handler(async ({ input, fail }) => {
        const outcome = await session
          .startBrowserSignIn(input.provider)
          .catch((error: unknown) => fail(error instanceof SignInFailed ? 'FAILED' : 'OFFLINE'))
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
