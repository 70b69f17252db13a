import type { Consequence } from '#core/contract.ts'
import { isRecord } from '#core/json-schema.ts'
import { onceAgreed } from '#src/lib/asked-first.ts'
import { askInTime } from './ask-in-time.ts'

const UNREACHABLE = "Can't reach harborloom. Check your connection and try again."

const CLAIM_WORDS = {
  NAME_TAKEN: 'taken',
  EMAIL_TAKEN: 'email-taken',
  BAD_EMAIL: 'bad-email',
  BAD_NAME: 'bad-name',
  SHORT_PASSWORD: 'short',
  INVALID: 'invalid',
}
const EMAIL_WORDS = { EMAIL_TAKEN: 'email-taken', INVALID: 'invalid', HAS_EMAIL: 'email-taken' }
const VERIFY_WORDS = { NO_EMAIL: 'no-email', BAD_CODE: 'code', RATE_LIMITED: 'limited' }
const RESET_WORDS = { SHORT: 'short', BAD_CODE: 'code', HAS_EMAIL: 'has-email' }
const DELETE_SENTENCES = {
  WRONG_PASSWORD: "That password doesn't match.",
  BAD_CODE: "That code doesn't work. Ask for a new one.",
  CONFIRM: 'Type DELETE to confirm.',
  OWNS_SERVERS: 'Hand on or delete the servers you own first.',
  NO_EMAIL: 'This account has no email.',
}
const HAS_EMAIL_SENTENCE =
  'They have an email on their account, so they can reset their password from the sign-in screen with an emailed code.'

type OwnedServers = readonly { readonly name: string }[]
export type DeleteRequest =
  | { readonly check: true }
  | { readonly send: true }
  | { readonly confirm: string; readonly password?: string; readonly code?: string }
/** What deleting the account needs, and the servers that the person must hand on first. */
export type DeleteCheck = { readonly proof: 'password' | 'code' | 'none'; readonly servers: OwnedServers }

/** Its message is a sentence for the person. */
export class AccountNotDeleted extends Error {
  readonly servers: OwnedServers | undefined
  constructor(message: string, servers: OwnedServers | undefined) {
    super(message)
    this.servers = servers
  }
}

export type AccountEndpointsOptions = {
  /** Asked for every request, since the page may connect to another backend. */
  readonly baseUrl: () => string
  readonly isGuest: () => boolean
  readonly fetch: (url: string, init: RequestInit) => Promise<Response>
  /** Reads again who is signed in. */
  readonly reauth: () => Promise<void>
}

const ownAccount = { never: 'An account is in the hands of its person' }

/** What each endpoint sets off when an agent presses for a person, as a command says in its contract. */
const ENDPOINTS = {
  '/api/claim': ownAccount,
  '/api/email': ownAccount,
  '/api/verify': ownAccount,
  '/api/delete-account': ownAccount,
  '/api/reset': ownAccount,
  '/api/reset-link': 'Makes a code with which they can set a new password',
} satisfies Record<string, Consequence>

/** The account operations that aren't module commands. They fail with one word, which each screen words itself. */
export function accountEndpoints({ baseUrl, isGuest, fetch: send, reauth }: AccountEndpointsOptions) {
  const post = (path: keyof typeof ENDPOINTS, body: object) => {
    const request = { method: 'POST', headers: { 'content-type': 'application/json' }, body: JSON.stringify(body) }
    const ask = (signal: AbortSignal) => send(baseUrl() + path, { ...request, signal })
    return onceAgreed(ENDPOINTS[path], () => askInTime(ask, { isNamed: path === '/api/claim' }))
  }

  return {
    async claim(email: string, name: string, password: string): Promise<void> {
      const wasGuest = isGuest()
      const answer = await post('/api/claim', { email: email.trim(), name, password })
      await accepted(answer, CLAIM_WORDS).catch(async (refusal: Error) => {
        if (refusal.message === CLAIM_WORDS.INVALID) await reauth()
        // A guest who is none any more has claimed it, and the first answer was lost.
        if (!wasGuest || isGuest()) throw refusal
      })
      await reauth()
    },

    async addEmail(email: string): Promise<void> {
      await accepted(await post('/api/email', { email: email.trim() }), EMAIL_WORDS)
    },

    /** Without a code, one is sent. */
    async verifyEmail(code?: string): Promise<void> {
      await accepted(await post('/api/verify', { code }), VERIFY_WORDS)
      if (code !== undefined) await reauth()
    },

    async deleteAccount(request: DeleteRequest): Promise<DeleteCheck | undefined> {
      const answer = await post('/api/delete-account', request)
      const body = await jsonOf(answer)
      if (answer.ok) return isRecord(body) && 'proof' in body ? (body as DeleteCheck) : undefined
      const { code, message, servers } = isRecord(body) ? body : {}
      throw new AccountNotDeleted(
        typeof message === 'string' && message ? message : (textOf(DELETE_SENTENCES, code) ?? UNREACHABLE),
        Array.isArray(servers) ? servers : undefined,
      )
    },

    async makeResetCode(serverId: string, memberId: string): Promise<{ readonly code: string }> {
      const answer = await post('/api/reset-link', { serverId, memberId })
      if (answer.ok) return answer.json()
      if (answer.status !== 403) throw new Error('offline')
      const body = await jsonOf(answer)
      const hasEmail = isRecord(body) && body.code === 'HAS_EMAIL'
      throw new Error(hasEmail ? HAS_EMAIL_SENTENCE : "You can't make a reset code for them.")
    },

    /** Answers the e-mail address of the account. */
    async resetPassword(code: string, password: string): Promise<string> {
      const answer = await accepted(await post('/api/reset', { code, password }), RESET_WORDS)
      const { email } = await answer.json()
      return email
    },
  }
}

type Words = Readonly<Record<string, string>>

async function accepted(answer: Response, words: Words): Promise<Response> {
  if (answer.ok) return answer
  const body = await jsonOf(answer)
  throw new Error((isRecord(body) && textOf(words, body.code)) || 'offline')
}

const textOf = (texts: Words, code: unknown) =>
  typeof code === 'string' && Object.hasOwn(texts, code) ? texts[code] : undefined

/** A body that isn't JSON counts as none. */
const jsonOf = (answer: Response): Promise<unknown> => answer.json().catch(() => undefined)
