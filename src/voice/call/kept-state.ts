import { currentProfileId } from '#src/backend/backend.ts'
import { onSessionEnd } from '#src/lib/session-scope.ts'
import type { CallState } from './call-state.ts'

/** Kept over a reload, so that people who silenced themselves aren't heard by surprise. */
const SILENCES = ['selfMuted', 'deafened'] as const
const keyOf = (silence: string) => `voice:${silence}:${currentProfileId()}`
const CALL = 'voice:call'

/** What holds from the page that was loaded again: how the user silenced themselves, and that they are out of their call. */
export function keptState(): Partial<CallState> {
  const [start] = performance.getEntriesByType('navigation')
  if (!start || !('type' in start) || start.type !== 'reload') {
    for (const key of [...SILENCES.map(keyOf), CALL]) keep(key, null)
    return {}
  }
  const [selfMuted, deafened] = SILENCES.map(silence => kept(keyOf(silence)) === true)
  const target = kept(CALL) as CallState['target'] // only this file writes it
  return { selfMuted, deafened, ...(target && { failed: { target, problem: OUT } }) }
}

const OUT = {
  title: "You're out of the call",
  description: 'harborloom had to load its page again. Rejoin to go on talking.',
}

export function keepState(before: CallState, now: CallState): void {
  for (const silence of SILENCES) {
    if (now[silence] !== before[silence]) keep(keyOf(silence), now[silence])
  }
  if (now.meeting !== before.meeting || now.failed !== before.failed) keep(CALL, now.meeting ? now.target : null)
}

/** For this window alone. */
function keep(key: string, value: unknown): void {
  try {
    sessionStorage.setItem(key, JSON.stringify(value))
  } catch {
    // it doesn't outlast the page then
  }
}
onSessionEnd(() => keep(CALL, null))

function kept(key: string): unknown {
  try {
    return JSON.parse(sessionStorage.getItem(key) ?? 'null')
  } catch {
    return null
  }
}
