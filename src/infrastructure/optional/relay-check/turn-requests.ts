import { fetchInSession } from '#src/lib/session-scope.ts'
import type { TurnKeyRef } from '../../views/runtime/turn-key.ts'
import { RELAY_FAILED } from './relay-texts.ts'

const ANSWER_WITHIN_MS = 12_000

type InProject = { readonly groupId: string }
type Lease = InProject & { readonly leaseId: string }

type TurnRequest =
  | ({ readonly action: 'assign'; readonly secret: string } & InProject & TurnKeyRef)
  | ({ readonly action: 'clear' } & InProject & TurnKeyRef)
  | ({ readonly action: 'begin' } & Lease & TurnKeyRef)
  | ({ readonly action: 'current' | 'finish' } & Lease)

/** Asks for something private of a relay key, past the module calls that bots can read. */
export async function postTurnAction(backend: string, request: TurnRequest, signal?: AbortSignal): Promise<unknown> {
  const limit = AbortSignal.timeout(ANSWER_WITHIN_MS)
  const answer = await fetchInSession(`${backend.replace(/\/$/, '')}/api/infrastructure/turn`, {
    method: 'POST',
    credentials: 'include',
    redirect: 'error',
    headers: { 'content-type': 'application/json' },
    body: JSON.stringify(request),
    keepalive: true,
    signal: signal ? AbortSignal.any([signal, limit]) : limit,
  })
  if (!answer.ok || answer.redirected) {
    answer.body?.cancel().catch(() => {}) // it may have ended
    throw new Error('This private TURN action is unavailable. Reload the key and check your project access.')
  }
  const text = await answer.text()
  try {
    return JSON.parse(text)
  } catch {
    throw new Error(RELAY_FAILED)
  }
}

/** Lets a project use a key with its secret, or ends that. */
export async function assignTurnKey(
  backend: string,
  groupId: string,
  key: TurnKeyRef,
  secret: string | undefined,
  signal: AbortSignal,
): Promise<void> {
  const target = { groupId, ...key }
  const request: TurnRequest =
    secret === undefined ? { action: 'clear', ...target } : { action: 'assign', ...target, secret }
  try {
    await postTurnAction(backend, request, signal)
  } catch (error) {
    // What was sent before may have been done.
    if (signal.aborted) throw new Error('The assignment may have changed. Reload the key.', { cause: error })
    throw error
  }
}
