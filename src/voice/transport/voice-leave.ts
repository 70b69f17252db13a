import { randomId } from '#core/random-id.ts'
import { backendUrl } from '#src/backend/backend.ts'
import { fetchInSession } from '#src/lib/session-scope.ts'

/** Leaves a call also when the page goes away meanwhile. */
export function sendVoiceLeaveKeepalive(scopeId: string, sessionId: string): void {
  if (!scopeId || !sessionId || NO_SESSION.has(sessionId)) return
  fetchInSession(backendUrl('/orpc/voice/leave'), {
    method: 'POST',
    keepalive: true,
    credentials: 'include',
    headers: { 'content-type': 'application/json' },
    body: JSON.stringify({ scopeId, sessionId, requestId: randomId() }),
  }).catch(() => {}) // the lease ends by itself
}

/** Voice servers have been seen to give these out. */
export const NO_SESSION: ReadonlySet<string> = new Set(['undefined', 'null'])
