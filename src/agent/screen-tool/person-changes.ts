import type { AgentChange } from '#kit/core/state/agent-changes.ts'
import type { Agent } from '../tools/create-agent.ts'
import { unmark } from './changed-marks.ts'

type PersonChange = Pick<AgentChange, 'ref' | 'label' | 'key' | 'value' | 'previous' | 'source'>

const MAX_CHANGES = 40
let changes: readonly PersonChange[] = []
let isWatching = false

/** What the person changes by hand is noted from the first call of a bot on: until then nobody watches. */
export function watchPersonChanges(agent: Agent) {
  if (isWatching) return
  isWatching = true
  agent.subscribe(({ ref, label, key, value, previous, source }) => {
    if (source === 'agent') return
    unmark(ref)
    changes = [...changes, { ref, label, key, value, previous, source }].slice(-MAX_CHANGES)
  })
}

/** Gives what the person changed since the last time. */
export function takePersonChanges(): readonly PersonChange[] {
  const taken = changes
  changes = []
  return taken
}
