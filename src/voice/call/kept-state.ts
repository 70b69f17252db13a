import { currentProfileId } from '#src/backend/backend.ts'
import { onSessionEnd } from '#src/lib/session-scope.ts'
import { readStored, store } from '#src/lib/stored-text.ts'
import type { CallState } from './call-state.ts'

/** Kept over a reload, so that people who silenced themselves aren't heard by surprise. */
const SILENCES = ['selfMuted', 'deafened'] as const
const ON = 'on'
const keyOf = (silence: string) => `voice:${silence}:${currentProfileId()}`
/** Of this window alone. */
const CALL = 'voice:call'

/** What holds from the page that was loaded again: how the user silenced themselves, and that they are out of their call. */
export function keptState(): Partial<CallState> {
  const [start] = performance.getEntriesByType('navigation')
  if (!start || !('type' in start) || start.type !== 'reload') return {}
  const [selfMuted, deafened] = SILENCES.map(silence => readStored(keyOf(silence)) === ON)
  const target = lostCall()
  return { selfMuted, deafened, ...(target && { failed: { target, problem: OUT } }) }
}

const OUT = {
  title: "You're out of the call",
  description: 'harborloom had to load its page again. Rejoin to go on talking.',
}

export function keepState(before: CallState, now: CallState): void {
  for (const silence of SILENCES) {
    if (now[silence] !== before[silence]) store(keyOf(silence), now[silence] ? ON : '')
  }
  if (now.meeting !== before.meeting || now.failed !== before.failed) keepCall(now.meeting ? now.target : null)
}

function keepCall(target: CallState['target']): void {
  try {
    sessionStorage.setItem(CALL, JSON.stringify(target))
  } catch {
    // nobody is told then
  }
}
onSessionEnd(() => keepCall(null))

function lostCall(): CallState['target'] {
  try {
    return JSON.parse(sessionStorage.getItem(CALL) ?? 'null') as CallState['target'] // only this file writes it
  } catch {
    return null
  }
}
