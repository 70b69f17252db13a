import { z } from '#core/zod.ts'
import {
  accounts,
  findAccount,
  isEmail,
  isPlaceholder,
  isUsername,
  newAccount,
  putAccount,
} from '../people/accounts.ts'
import { makeCode, takeCode, type Mail } from '../people/codes.ts'
import { isPassword, MIN_PASSWORD_LENGTH, setPassword } from '../people/passwords.ts'
import { closeSession, closeSessions, openSession, personOf, takeTicket } from '../people/sessions.ts'
import type { MakeChange } from '../server/change.ts'
import { json, Refusal, type Answer, type Ask, type Routes } from '../server/endpoint.ts'
import type { Store } from '../server/store.ts'

const text = z.string().default('')
const SignUp = z.object({ email: text, username: text, password: text })
const SignIn = z.object({ email: text, password: text })
const Reset = z.object({ email: text, otp: text, password: text })
const Ticket = z.object({ token: text })

const refuse = (status: number, code: string) => new Refusal(status, code, code.toLowerCase().replaceAll('_', ' '))

/** Sign-in as the service's own sign-in library answers it. */
export function authRoutes(store: Store, change: MakeChange, send: (mail: Mail) => void): Routes {
  return {
    async 'POST /api/auth/sign-up/email'(ask) {
      const { email, username, password } = SignUp.parse(await ask.json())
      if (!isEmail(email)) throw refuse(400, 'VALIDATION_ERROR')
      if (password.length < MIN_PASSWORD_LENGTH) throw refuse(400, 'PASSWORD_TOO_SHORT')
      if (!isUsername(username)) throw refuse(400, 'INVALID_USERNAME')
      if (findAccount(store, { name: username })) throw refuse(400, 'USERNAME_IS_ALREADY_TAKEN')
      if (findAccount(store, { email })) throw refuse(422, 'USER_ALREADY_EXISTS_USE_ANOTHER_EMAIL')
      return change(context => {
        const account = putAccount(context, newAccount(context, { authId: context.newId(), email, name: username }))
        setPassword(store, account.id, password)
        return signedIn(store, account.id, ask)
      })
    },

    async 'POST /api/auth/sign-in/email'(ask) {
      const { email, password } = SignIn.parse(await ask.json())
      if (!isEmail(email)) throw refuse(400, 'INVALID_EMAIL')
      const account = findAccount(store, { email })
      if (!account || !isPassword(store, account.id, password)) throw refuse(401, 'INVALID_EMAIL_OR_PASSWORD')
      if (account.bannedAt) throw refuse(403, 'BANNED_USER')
      return change(() => signedIn(store, account.id, ask))
    },

    async 'POST /api/auth/email-otp/request-password-reset'(ask) {
      const { email } = SignIn.parse(await ask.json())
      if (!isEmail(email)) throw refuse(400, 'INVALID_EMAIL')
      const account = findAccount(store, { email })
      if (account && !isPlaceholder(email)) {
        const code = change(() => makeCode(store, account, 'reset'))
        if (!code) throw refuse(429, 'TOO_MANY_REQUESTS')
        send({ to: account.email, text: `Your code to set a new password is ${code}` })
      }
      return json({ success: true })
    },

    async 'POST /api/auth/email-otp/reset-password'(ask) {
      const { email, otp, password } = Reset.parse(await ask.json())
      if (password.length < MIN_PASSWORD_LENGTH) throw refuse(400, 'PASSWORD_TOO_SHORT')
      const account = findAccount(store, { email })
      // A wrong guess is counted, so it is a change that stays.
      const right = account && change(() => takeCode(store, account, 'reset', otp))
      if (!right) throw refuse(400, 'INVALID_OTP')
      change(() => {
        closeSessions(store, account.id)
        setPassword(store, account.id, password)
      })
      return json({ success: true })
    },

    async 'POST /api/auth/one-time-token/verify'(ask) {
      const { token } = Ticket.parse(await ask.json())
      const userId = change(() => takeTicket(store, token))
      if (!userId) return json({ message: 'Invalid token' }, { status: 400 })
      return change(() => signedIn(store, userId, ask))
    },

    'GET /api/auth/get-session'({ token }: Ask) {
      const account = accounts(store).get(personOf(store, token) ?? '')
      if (!account) return json(null)
      return json({ user: { id: account.authId, username: account.name, email: account.email } })
    },

    'POST /api/auth/sign-out'(ask: Ask) {
      const { token } = ask
      if (token) change(() => closeSession(store, token))
      return json({ success: true }, { headers: cookieFor(ask, '; Max-Age=0') })
    },
  }
}

/** The application takes the header; a page at `/web` keeps the cookie, which it can't read itself. */
function signedIn(store: Store, userId: string, ask: Ask): Answer {
  const token = openSession(store, userId)
  const headers = { 'set-auth-token': token, ...cookieFor(ask, `${token}; HttpOnly; Secure; SameSite=Lax`) }
  return json({ user: { id: accounts(store).get(userId)?.authId } }, { headers })
}

/** Only for our own pages: a form on another site would sign the person in as somebody else. */
const cookieFor = ({ headers }: Ask, session: string) =>
  headers['sec-fetch-site'] === 'same-origin' ? { 'set-cookie': `session=${session}; Path=/` } : undefined
