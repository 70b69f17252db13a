import type { AgentChange, AgentChangeListener } from '#kit/core/state/agent-changes.ts'
import type { ChangeSource } from '#kit/core/state/change-source.ts'
import type { CommitDetails } from '#kit/core/state/change.ts'
import { REDACTED } from './component-state.ts'
import { tellLater } from './earlier-changes.ts'
import { isExploring } from './exploring.ts'
import { mounted } from './list-shown.ts'
import { isClosedAway, nameComponent } from './name-component.ts'
import { readPage } from './read-page.ts'
import { agentRegistry } from './registry.ts'
import type { AgentEntry } from './shown-component.ts'

/** What the kit tells of the changes in its components, before anybody is told of them by name. */
export type RawChanges = {
  /** An agent changed what a person would change in one gesture and confirm at its end. */
  readonly changed?: (entry: AgentEntry, key: string, details: CommitDetails, previous: unknown) => void
  readonly committed?: (entry: AgentEntry, key: string) => void
  /** The page refused a change. */
  readonly cancelled?: (entry: AgentEntry, key: string, source: ChangeSource) => void
}

const rawListeners = new Set<RawChanges>()
const watchers = new Set<{ readonly listener: AgentChangeListener; readonly isLive: boolean }>()

export function listenToRawChanges(listener: RawChanges): () => void {
  rawListeners.add(listener)
  return () => void rawListeners.delete(listener)
}

/** Live ones also hear of each step of a gesture that isn't finished, others of it once, when it is. */
export function watchAgentChanges(listener: AgentChangeListener, isLive = false): () => void {
  const watcher = { listener, isLive }
  watchers.add(watcher)
  return () => void watchers.delete(watcher)
}

export function noteChange(id: string, key: string, value: unknown, details: CommitDetails, previous: unknown) {
  const entry = agentRegistry.getById(id)
  if (!entry) return
  refreshSeen(entry)
  const isCommitted = entry.declaration.commits?.includes(key) ?? false
  const { reason, source } = details
  if (isCommitted && source === 'agent')
    for (const { changed } of rawListeners) changed?.(entry, key, details, previous)
  if (isExploring()) return
  if (watchers.size === 0) return tellLater(() => noteChange(id, key, value, { reason, source }, previous))
  const isGesture = isCommitted && source !== 'agent' && source !== 'programmatic'
  if (isGesture && !entry.started.has(key)) entry.started.set(key, previous)
  else if (!isGesture && entry.started.has(key)) entry.started.set(key, value)
  tell(entry, { key, value, previous }, details, isGesture ? [true] : [true, false])
}

export function noteCommit(id: string, key: string, value: unknown, details: CommitDetails) {
  const entry = agentRegistry.getById(id)
  if (!entry) return
  for (const { committed } of rawListeners) committed?.(entry, key)
  const { reason, source } = details
  if (watchers.size === 0) return tellLater(() => noteCommit(id, key, value, { reason, source }))
  if (!entry.started.has(key)) return
  const previous = entry.started.get(key)
  entry.started.delete(key)
  tell(entry, { key, value, previous }, details, [false])
}

export function noteCancel(id: string, key: string, source: ChangeSource) {
  const entry = agentRegistry.getById(id)
  if (entry) for (const { cancelled } of rawListeners) cancelled?.(entry, key, source)
}

/** The state in which the component leaves the page is the one that agents are told of afterwards. */
function refreshSeen(entry: AgentEntry) {
  const component = entry.wasShown ? mounted(entry) : undefined
  if (component && !isClosedAway(entry, component.parts)) entry.seen = component.instance.get()
}

type Changed = Pick<AgentChange, 'key' | 'value' | 'previous'>

function tell(entry: AgentEntry, changed: Changed, { reason, source }: CommitDetails, liveness: readonly boolean[]) {
  const told = [...watchers].filter(({ isLive }) => liveness.includes(isLive))
  const component = told.length > 0 ? mounted(entry) : undefined
  if (!component) return
  readPage(() => nameComponent(component))
  const { ref, component: kind, id, isSecret, label, row } = entry
  const { key, value, previous } = changed
  const change: AgentChange = {
    ref,
    component: kind,
    id,
    key,
    value: isSecret ? REDACTED : value,
    previous: isSecret ? REDACTED : previous,
    reason,
    source,
    ...(label && { label }),
    ...(row && { row }),
  }
  for (const watcher of told) {
    if (!watchers.has(watcher)) continue
    try {
      watcher.listener(change, component.parts)
    } catch (error) {
      // The component must not fail because somebody watches it.
      reportError(error)
    }
  }
}
