import { createCommit, type CommitDetails } from '#kit/core/state/change.ts'
import { sameChangeValue } from '#kit/core/state/change-log.ts'
import { valueAt } from '#kit/core/state/store.ts'
import { listenToRawChanges } from '../components/change-events.ts'
import { REDACTED } from '../components/component-state.ts'
import { type AgentEntry, nameOf } from '../components/shown-component.ts'
import { AgentError } from '../finding/agent-error.ts'

type Note = { readonly previous: unknown; readonly details: CommitDetails }

/**
 * A person confirms a drag by letting go, an agent by ending its step: what it changed meanwhile is committed then, unless
 * the component did so itself.
 */
export function noteCommits() {
  const notes = new Map<AgentEntry, Map<string, Note>>()
  const stop = listenToRawChanges({
    changed: (entry, key, details, previous) => {
      const ofEntry = notes.get(entry) ?? new Map<string, Note>()
      const first = ofEntry.get(key)
      notes.set(entry, ofEntry.set(key, { details, previous: first ? first.previous : previous }))
    },
    committed: (entry, key) => void notes.get(entry)?.delete(key),
  })
  return {
    stop,
    /** Commits what is left of one component's changes. */
    flush: (entry: AgentEntry) => {
      const instance = entry.instance.deref()
      if (!instance) return
      for (const [key, { previous, details }] of notes.get(entry) ?? []) {
        const value = valueAt(instance.get(), key)
        if (sameChangeValue(value, previous)) continue
        const commit = createCommit(
          { id: entry.id, label: entry.component, options: () => instance.options },
          () => 'agent',
        )
        try {
          commit(key, value, details)
        } catch (error) {
          if (!entry.isSecret) throw error
          throw new AgentError(`The commit of ${nameOf(entry)} (${entry.ref}) failed: ${REDACTED}`)
        }
      }
    },
  }
}
