import { isRecord } from '#core/json-schema.ts'
import { defaultToaster } from '#kit/overlays/toast/toaster.ts'
import { joinScreenCall, NotAgreedError } from '#src/lib/asked-first.ts'
import { errorText } from '#src/lib/error-text.ts'
import { SessionEndedError } from '#src/lib/session-scope.ts'

/** How many of a refused input's issues a sentence names. */
const MAX_ISSUES = 3

/** True when the request got no answer: what it asked for may still work. */
export function isNetworkFailure(error: unknown): boolean {
  if (!navigator.onLine) return true
  if (!(error instanceof Error)) return false
  if (error.name === 'TimeoutError' || error.name === 'NoAnswerError') return true
  return error instanceof TypeError && /fetch|network|load failed/i.test(error.message)
}

/**
 * Tells people of a failure, in a notice, a banner or a dialog: in the backend's words if it has any, else in the screen's.
 * Every screen asks here instead of showing an error's own text, which may be empty.
 */
export function failureMessage(error: unknown, fallback = "That didn't go through.", action = 'try again'): string {
  if (isNetworkFailure(error)) {
    const sentence = /[.!?…]$/.test(fallback) ? fallback : `${fallback}.`
    return `${sentence} Check your connection, then ${action}.`
  }
  const said = errorText(error, '')
  return said ? said + issuesSuffix(error) : fallback
}

/** Said of a failure that has no words of its own. */
export const COULD_NOT_SAVE = 'Couldn’t save. Try again.'

/** The same for what wasn't saved, and for what else wasn't done. */
export const saveFailureText = (error: unknown): string =>
  failureMessage(error, isNetworkFailure(error) ? 'Couldn’t save.' : COULD_NOT_SAVE)
export const actionFailureText = (error: unknown): string => failureMessage(error, 'Couldn’t do that. Try again.')

/** Names the failure of a request that no answer came to; anything else stays as it is. */
export function asNoAnswer(error: unknown): unknown {
  if (!(error instanceof TypeError) && !(error instanceof Error && error.name === 'TimeoutError')) return error
  return Object.assign(new TypeError(failureMessage(error), { cause: error }), { name: 'NoAnswerError' })
}

export async function withFailureMessage<Value>(promise: Promise<Value>, fallback: string): Promise<Value> {
  try {
    return await promise
  } catch (error) {
    throw new Error(failureMessage(error, fallback), { cause: error })
  }
}

/**
 * Whether people have to be told: who has just said no to what an agent was about to do knows why it wasn't done, and who
 * has signed out is gone.
 */
export const isFailure = (error: unknown): boolean =>
  !(error instanceof NotAgreedError || error instanceof SessionEndedError) &&
  !(error instanceof Error && error.cause !== undefined && !isFailure(error.cause))

/** Shows a failure as a notice and answers nothing, so that callers test the result instead of catching. */
export async function toastFailure<Value>(
  promise: Promise<Value>,
  fallback = 'Something went wrong.',
): Promise<Value | undefined> {
  try {
    return await joinScreenCall(true, () => promise)
  } catch (error) {
    if (isFailure(error)) defaultToaster.error(failureMessage(error, fallback))
    return undefined
  }
}

export function issuesSuffix(error: unknown): string {
  const issues = error instanceof Error && 'issues' in error && Array.isArray(error.issues) ? error.issues : []
  const named = issues
    .slice(0, MAX_ISSUES)
    .filter(isRecord)
    .map(({ path, message }) => [path, message].filter(Boolean).join(': '))
  return named.length > 0 ? ` (${named.join('; ')})` : ''
}
