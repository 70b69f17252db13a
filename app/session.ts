import { randomBytes, randomInt } from 'node:crypto'
import { EventEmitter } from 'node:events'
import { mapResetPasswordError, mapResetRequestError, mapSignInError, readAuthErrorCode } from '#src/lib/auth-errors.ts'
import { GUEST_EMAIL_DOMAIN } from '#src/lib/guest-email.ts'
import { handleFromName } from '#src/lib/handle-from-name.ts'
import { fromBackend, signedInUser } from '#src/lib/session-answer.ts'
import { createBrowserSignIn } from './session/browser-sign-in.ts'
import { deviceId } from './session/device-id.ts'
import { refusalOf, TooMany } from './session/sign-in-errors.ts'
import { createTokenStore } from './session/token-store.ts'

export type Provider = 'discord' | 'google'
export type AccountSummary = { readonly name: string | null; readonly email: string | null }

/** The signed-in person's session. Pages never see its token. */
export type DesktopSession = {
  /** Emits `change` whenever somebody signed in or out. */
  readonly account: EventEmitter<{ change: [] }>
  /** The bearer token; null when nobody is signed in. */
  token(): Promise<string | null>
  /** The same for what pages ask. It fails while they still show whoever was there before. */
  pageToken(): Promise<string | null>
  /** The pages have ended what was begun before the last sign-in. Tells once that this one ends with the run. */
  enter(): 'unsaved' | undefined
  /** Whether the system doesn't say yet who is signed in, since its keychain doesn't answer. */
  isLocked(): boolean
  /** Names this installation to the backend. */
  deviceId(): Promise<string>
  signIn(email: string, password: string): Promise<void>
  signUp(email: string, name: string, password: string): Promise<void>
  sendResetCode(email: string): Promise<void>
  resetWithEmailCode(email: string, code: string, password: string): Promise<void>
  guest(): Promise<void>
  startBrowserSignIn(provider: Provider): Promise<'opened' | 'replaced' | 'signed-in'>
  finishBrowserSignIn(token: string, state: string): Promise<boolean>
  signOut(): Promise<void>
  /** Null when nobody is signed in. Fails when the backend doesn't say. */
  signedInAccount(): Promise<AccountSummary | null>
}

const GUEST_TRIES = 5
/** After this a connection counts as lost. Left alone, it would keep the person waiting for minutes. */
const ANSWER_MS = 30_000

/** `beforeSignOut` does what can't be done without a session. */
export function createSession(backend: string, beforeSignOut = async () => {}): DesktopSession {
  const account: DesktopSession['account'] = new EventEmitter()
  const tokens = createTokenStore()
  const browser = createBrowserSignIn(backend, exchange)
  let isEntered = true
  /** Whether pages have asked in somebody's name. */
  let isInUse = false
  let isSaved = true

  async function keep(token: string | null) {
    if (token && isInUse) isEntered = false
    isSaved = (await tokens.keep(token)) || !token
    account.emit('change')
  }

  async function readToken() {
    const wasLocked = tokens.isLocked()
    const token = await tokens.token()
    if (wasLocked && token) account.emit('change')
    return token
  }

  const ask = async (path: string, request: RequestInit) =>
    fromBackend(await fetch(`${backend}/api/auth/${path}`, { ...request, signal: AbortSignal.timeout(ANSWER_MS) }))

  async function post(path: string, body: Readonly<Record<string, string>>): Promise<Response> {
    const headers = { 'content-type': 'application/json', origin: backend, 'x-quorvex-device': await deviceId() }
    const answer = await ask(path, { method: 'POST', headers, body: JSON.stringify(body) })
    if (answer.status === 429) throw new TooMany()
    return answer
  }

  async function keepSession(answer: Response) {
    const token = tokenOf(answer)
    browser.forget()
    await keep(token)
    if (!token) throw new Error('The backend accepted the sign-in, but sent no session')
  }

  async function signIn(email: string, password: string) {
    const answer = await post('sign-in/email', { email: email.trim(), password })
    if (answer.ok) return keepSession(answer)
    const refusal = mapSignInError(answer.status, await readAuthErrorCode(answer), false)
    throw refusalOf(refusal === 'wrong' ? refusal : 'offline', 'Sign-in failed', answer)
  }

  async function exchange(oneTimeToken: string) {
    const answer = await post('one-time-token/verify', { token: oneTimeToken })
    const token = answer.ok && tokenOf(answer)
    if (token) await keep(token)
    return Boolean(token)
  }

  return {
    account,
    token: readToken,
    async pageToken() {
      if (!isEntered) throw new Error('The page still shows somebody else')
      const token = await readToken()
      if (tokens.isLocked()) throw new Error('The keychain doesn’t answer')
      isInUse ||= Boolean(token)
      return token
    },
    enter() {
      isEntered = true
      const notice = isSaved ? undefined : 'unsaved'
      isSaved = true
      return notice
    },
    isLocked: tokens.isLocked,
    deviceId,
    signIn,

    async signUp(email, typedName, password) {
      const name = handleFromName(typedName)
      const answer = await post('sign-up/email', { email: email.trim(), username: name, password, name })
      if (answer.ok) return keepSession(answer)
      const refusal = mapSignInError(answer.status, await readAuthErrorCode(answer), true)
      throw refusalOf(refusal, 'Sign-up failed', answer)
    },

    async sendResetCode(email) {
      const answer = await post('email-otp/request-password-reset', { email: email.trim() })
      if (!answer.ok) throw refusalOf(mapResetRequestError(answer.status), 'Reset failed', answer)
    },

    async resetWithEmailCode(email, code, password) {
      const answer = await post('email-otp/reset-password', { email: email.trim(), otp: code.trim(), password })
      if (answer.ok) return signIn(email, password)
      const refusal = mapResetPasswordError(answer.status, await readAuthErrorCode(answer))
      throw refusalOf(refusal, 'Reset failed', answer)
    },

    async guest() {
      for (let tries = 0; tries < GUEST_TRIES; tries++) {
        const fewest = 1000 * 10 ** tries // names of four digits run out one day
        const name = `guest-${randomInt(fewest, fewest * 10)}`
        const password = randomBytes(18).toString('base64url')
        const email = `${name}@${GUEST_EMAIL_DOMAIN}`
        const answer = await post('sign-up/email', { username: name, password, name, email })
        if (answer.ok) return keepSession(answer)
        if (answer.status !== 400 && answer.status !== 422) throw new Error(`Guest sign-up failed: ${answer.status}`)
      }
      throw new Error('Guest sign-up failed: every name was taken')
    },

    startBrowserSignIn: browser.start,
    finishBrowserSignIn: browser.finish,

    async signOut() {
      const token = await tokens.token()
      if (token) {
        await beforeSignOut()
        const headers = { ...bearer(token), 'content-type': 'application/json', origin: backend }
        const answer = await ask('sign-out', { method: 'POST', headers, body: '{}' })
        // A session that the backend no longer knows is as good as ended.
        if (!answer.ok && answer.status !== 401) throw new Error(`Sign-out failed: ${answer.status}`)
      }
      await keep(null)
    },

    async signedInAccount() {
      const token = await tokens.token()
      if (!token) return null
      const user = await signedInUser(await ask('get-session', { headers: bearer(token) }))
      if (!user) {
        account.emit('change') // it has ended elsewhere
        return null
      }
      const { username, email } = user
      return { name: username ?? null, email: email && !email.endsWith('.invalid') ? email : null }
    },
  }
}

const tokenOf = (answer: Response) => answer.headers.get('set-auth-token') || null
const bearer = (token: string) => ({ authorization: `Bearer ${token}` })
