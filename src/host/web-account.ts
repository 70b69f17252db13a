import type { AuthAdapter } from '#src/backend/session-sign-in.ts'
import { mapResetPasswordError, mapResetRequestError, mapSignInError, readAuthErrorCode } from '#src/lib/auth-errors.ts'
import { GUEST_EMAIL_DOMAIN } from '#src/lib/guest-email.ts'
import { handleFromName } from '#src/lib/handle-from-name.ts'
import { fromBackend } from '#src/lib/session-answer.ts'
import { fetchInSession } from '#src/lib/session-scope.ts'
import { sayGoodbye } from './goodbyes.ts'

/** Signs in from a browser, which gets the backend's cookie. Outside providers lead back to the desktop only. */
export const webAccount: AuthAdapter = {
  async signIn(email, password, create, typedName = '') {
    const name = handleFromName(typedName)
    const login = { email: email.trim(), password }
    const answer = create
      ? await post('sign-up/email', { ...login, username: name, name })
      : await post('sign-in/email', login)
    if (!answer.ok) throw new Error(mapSignInError(answer.status, await readAuthErrorCode(answer), create))
  },
  async sendResetCode(email) {
    const answer = await post('email-otp/request-password-reset', { email: email.trim() })
    if (!answer.ok) throw new Error(mapResetRequestError(answer.status))
  },
  async resetWithEmailCode(email, code, password) {
    const answer = await post('email-otp/reset-password', { email: email.trim(), otp: code.trim(), password })
    if (!answer.ok) throw new Error(mapResetPasswordError(answer.status, await readAuthErrorCode(answer)))
    await webAccount.signIn(email, password, false)
  },
  async signInWith() {
    throw new Error('failed')
  },
  async guest() {
    const name = `guest-${crypto.randomUUID().slice(0, 8)}`
    await webAccount.signIn(`${name}@${GUEST_EMAIL_DOMAIN}`, crypto.randomUUID(), true, name)
  },
  async signOut() {
    await sayGoodbye()
    const answer = await post('sign-out', {})
    if (!answer.ok && answer.status !== 401) throw new Error('offline')
  },
}

async function post(path: string, body: Readonly<Record<string, string>>): Promise<Response> {
  const headers = { 'content-type': 'application/json' }
  const request = { method: 'POST', headers, body: JSON.stringify(body) }
  const answer = await fromBackend(await fetchInSession(`/api/auth/${path}`, request))
  if (answer.status === 429) throw new Error('limited')
  return answer
}
