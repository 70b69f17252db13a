import type { AgentChange } from '#kit/core/state/agent-changes.ts'
import { changeKey, currentValue, sameChangeValue, valueBefore } from '#kit/core/state/change-log.ts'
import type { ChangeSource } from '#kit/core/state/change-source.ts'
import { watchChanges } from '#kit/core/state/watch-changes.ts'
import { setterOf } from '../components/component-interface.ts'
import { REDACTED } from '../components/component-state.ts'
import { agentRegistry } from '../components/registry.ts'
import { createQueue } from '#src/lib/in-turn.ts'
import { type Agent, insideOf } from './create-agent.ts'

export type HistoryEntry = Pick<AgentChange, 'ref' | 'key' | 'value' | 'previous' | 'source' | 'reason'> & {
  readonly id: string
  readonly label: string
  /** The component was private, so that its value isn't known. */
  readonly redacted: boolean
  /** The change was taken back with all others of its source. */
  readonly reverted: boolean
}
/** A value that a component is to get back. */
export type HistoryTarget = Pick<AgentChange, 'ref' | 'key' | 'value'>

export type HistoryOptions = {
  /** The state keys that count. */
  readonly keys?: readonly string[]
  /** Changes that follow each other in the same way are one. */
  readonly coalesce?: boolean
  readonly within?: Element | (() => Element | null | undefined)
}

export type History = ReturnType<typeof createHistory>

/** A log of changes that can be stepped back and forth, and undone by who made them. */
export function createHistory(agent: Agent, options: HistoryOptions = {}) {
  const inside = insideOf(agent)
  if (!inside) throw new Error('createHistory requires an agent with the original act method returned by createAgent.')
  const { keys = ['value', 'checked', 'pressed'], coalesce = true, within } = options
  const listeners = new Set<() => void>()
  const enqueue = createQueue()
  /** What is being restored right now. */
  const restoring = new Set<string>()
  let entries: readonly HistoryEntry[] = []
  /** How many entries are in effect; the others were stepped back over. */
  let position = 0
  let logged = 0

  const update = (next: readonly HistoryEntry[], nextPosition: number) => {
    entries = next
    position = nextPosition
    for (const listener of listeners) listener()
  }
  const log = (change: AgentChange) => {
    const key = changeKey(change)
    if (!keys.includes(change.key) || (change.source === 'agent' && restoring.has(key))) return
    restoring.delete(key)
    const kept = entries.slice(0, position)
    const last = kept.at(-1)
    const next =
      coalesce && last && continues(last, change) ? { ...last, value: change.value } : entryOf(change, ++logged)
    const before = next.id === last?.id ? kept.slice(0, -1) : kept
    update([...before, next], before.length + 1)
  }
  const stopLogging = watchChanges(log, { within, live: !coalesce })

  /** Gives those that couldn't be restored: a person's newer change is left alone. */
  const restore = async (targets: readonly HistoryTarget[]): Promise<readonly HistoryTarget[]> => {
    for (const target of targets) restoring.add(changeKey(target))
    const stopWatching = watchChanges(
      change => {
        if (change.source !== 'agent') restoring.delete(changeKey(change))
      },
      { within, live: true },
    )
    const failed: HistoryTarget[] = []
    for (const target of targets) if (!(await restoreOne(target))) failed.push(target)
    stopWatching()
    restoring.clear()
    return failed
  }
  const restoreOne = async (target: HistoryTarget): Promise<boolean> => {
    const { ref, key, value } = target
    const isWanted = () => restoring.has(changeKey(target))
    const isPrivate = entries.some(entry => entry.redacted && changeKey(entry) === changeKey(target))
    if (value === undefined || isPrivate || !isWanted()) return false
    const { ok } = await inside.restore({ steps: [{ ref, action: setterOf(key), args: [value] }] }, isWanted)
    return ok && sameChangeValue(currentValue(target), value)
  }

  return {
    entries: () => entries,
    position: () => position,
    /** Called after every change of the entries or the position. */
    subscribe: (listener: () => void): (() => void) => {
      listeners.add(listener)
      return () => void listeners.delete(listener)
    },
    /** Steps back or forth until so many entries are in effect; gives the targets that failed. */
    seek: (wanted: number) =>
      enqueue(async () => {
        const from = position
        const to = Math.min(Math.max(0, wanted), entries.length)
        if (to === from) return []
        const passed = firstOfEach(entries.slice(Math.min(from, to), Math.max(from, to)))
        const targets = passed.map(entry => targetOf(entry, valueBefore(entries, to, changeKey(entry))))
        update(entries, to)
        const before = entries
        const failed = await restore(targets)
        if (failed.length === targets.length && entries === before) update(entries, from)
        return failed
      }),
    /** Takes back what one source changed and nobody else has changed since; gives the targets that failed. */
    undoSource: (source: ChangeSource) =>
      enqueue(async () => {
        const inEffect = entries.slice(0, position)
        const undone = inEffect.filter(entry => !entry.reverted && entry.source === source)
        const targets = firstOfEach(undone).map(entry => targetOf(entry, valueWithout(inEffect, entry, source)))
        const failed = new Set((await restore(targets)).map(changeKey))
        const reverted = new Set(undone.filter(entry => !failed.has(changeKey(entry))).map(({ id }) => id))
        if (reverted.size > 0) {
          update(
            entries.map(entry => (reverted.has(entry.id) ? { ...entry, reverted: true } : entry)),
            position,
          )
        }
        return targets.filter(target => failed.has(changeKey(target)))
      }),
    clear: () => update([], 0),
    destroy: () => {
      stopLogging()
      listeners.clear()
    },
  }
}

/** Whether the change goes on with the last one; choices and what code sets are each one of their own. */
const continues = (last: HistoryEntry, { ref, key, source, reason }: AgentChange) =>
  !last.reverted &&
  last.ref === ref &&
  last.key === key &&
  last.source === source &&
  last.reason === reason &&
  reason !== 'item-press' &&
  reason !== 'imperative'

function entryOf(
  { ref, component, label, key, value, previous, source, reason }: AgentChange,
  count: number,
): HistoryEntry {
  const redacted = agentRegistry.get(ref)?.isSecret ?? value === REDACTED
  return {
    id: `e${count}`,
    ref,
    label: label ?? component,
    key,
    value,
    previous,
    source,
    reason,
    redacted,
    reverted: false,
  }
}

const targetOf = ({ ref, key }: HistoryEntry, value: unknown): HistoryTarget => ({ ref, key, value })

const firstOfEach = (entries: readonly HistoryEntry[]): readonly HistoryEntry[] =>
  entries.filter((entry, index) => entries.findIndex(other => changeKey(other) === changeKey(entry)) === index)

/** What a component would hold if the source had changed nothing. */
function valueWithout(entries: readonly HistoryEntry[], { ref, key }: HistoryEntry, source: ChangeSource): unknown {
  const own = entries.filter(entry => entry.ref === ref && entry.key === key)
  const others = own.filter(entry => !entry.reverted && entry.source !== source)
  return others.length > 0 ? others.at(-1)?.value : own[0]?.previous
}
