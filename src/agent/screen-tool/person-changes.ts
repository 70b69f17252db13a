import type { AgentChange } from '#kit/core/state/agent-changes.ts'
import { perSession, sessionSignal } from '#src/lib/session-scope.ts'
import { tellEarlier } from '../components/earlier-changes.ts'
import type { Agent } from '../tools/create-agent.ts'
import { unmark } from './changed-marks.ts'

type PersonChange = Pick<AgentChange, 'ref' | 'label' | 'key' | 'value' | 'previous' | 'source'>

const MAX_CHANGES = 40
const changes = perSession((): PersonChange[] => [])
let watched: AbortSignal | undefined

/** Notes what the person changes by hand, with what they changed before the first call of a bot. */
export function watchPersonChanges(agent: Agent) {
  const session = sessionSignal()
  if (watched === session) return
  watched = session
  const stop = agent.subscribe(({ ref, label, key, value, previous, source }) => {
    if (source === 'agent') return
    unmark(ref)
    const noted = changes()
    noted.push({ ref, label, key, value, previous, source })
    if (noted.length > MAX_CHANGES) noted.shift()
  })
  session.addEventListener('abort', stop)
  tellEarlier()
}

/** Gives what the person changed since the last time. */
export const takePersonChanges = (): readonly PersonChange[] => changes().splice(0)
