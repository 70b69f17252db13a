import type { ComponentInstance } from '#kit/core/declaring/component-instance.ts'
import { whenIdle } from '#kit/core/state/later.ts'
import { sessionSignal } from '#src/lib/session-scope.ts'
import { createKeptRefs } from './kept-refs.ts'
import { createOffPageRecords } from './off-page.ts'
import type { AgentEntry } from './shown-component.ts'

/** Every mounted component of the page, as agents know it. */
export const agentRegistry = createRegistry()
export const offPageRecords = agentRegistry.offPage.list

function createRegistry() {
  const byRef = new Map<string, AgentEntry>()
  const byId = new Map<string, AgentEntry>()
  const byInstance = new WeakMap<ComponentInstance, AgentEntry>()
  const offPage = createOffPageRecords()
  let count = 0
  const keptRefs = createKeptRefs(() => count)
  /** Components that just came, with their numbers. A page that is being built shall not wait for their entries. */
  const fresh = new Map<ComponentInstance, number>()

  const settle = () => {
    for (const [instance, number] of fresh) {
      const entry = createEntry(instance, `c${number}`)
      byRef.set(entry.ref, entry)
      byId.set(entry.id, entry)
      byInstance.set(instance, entry)
    }
    fresh.clear()
  }
  /** Nothing happens for an entry that has left already. */
  const remove = (entry: AgentEntry) => {
    if (byRef.get(entry.ref) !== entry) return
    byRef.delete(entry.ref)
    if (byId.get(entry.id) === entry) byId.delete(entry.id)
    if (entry.key === undefined || !isRemembered(entry)) return
    keptRefs.keep(entry.key, entry.ref)
    const instance = entry.instance.deref()
    if (instance) offPage.note(entry, instance.get())
  }

  return {
    offPage,
    remove,
    /** Gives what takes the component out again. */
    add: (instance: ComponentInstance): (() => void) => {
      if (fresh.size === 0) whenIdle(settle)
      fresh.set(instance, ++count)
      return () => {
        const entry = fresh.delete(instance) ? undefined : byInstance.get(instance)
        if (entry) remove(entry)
      }
    },
    /** In the order in which the components came. */
    entries: (): Iterable<AgentEntry> => {
      settle()
      return byRef.values()
    },
    get: (ref: string): AgentEntry | undefined => {
      settle()
      return byRef.get(ref)
    },
    getById: (id: string): AgentEntry | undefined => {
      settle()
      return byId.get(id)
    },
    /** The component is still there, but behind something closed. */
    noteOffPage: (entry: AgentEntry, state: object) => {
      if (entry.key !== undefined && isRemembered(entry)) offPage.note(entry, state)
    },
    /** Gives the entry its key. With the first one it takes over the ref of a component like it that has left. */
    setKey: (entry: AgentEntry, key: string) => {
      const ref = entry.key === undefined ? keptRefs.take(key) : undefined
      entry.key = key
      if (ref === undefined) return
      byRef.delete(entry.ref)
      entry.ref = ref
      byRef.set(ref, entry)
      offPage.drop(ref)
    },
  }
}

function createEntry(instance: ComponentInstance, ref: string): AgentEntry {
  const { id, declaration } = instance
  return {
    ref,
    id,
    component: declaration.name,
    declaration,
    instance: (instance.reference ??= new WeakRef(instance)),
    session: sessionSignal(),
    isSecret: declaration.agent?.secret ?? false,
    isOffLimits: false,
    label: undefined,
    row: undefined,
    sections: [],
    key: undefined,
    wasShown: false,
    seen: undefined,
    listed: 0,
    started: new Map(),
  }
}

const isRemembered = ({ wasShown, isSecret, isOffLimits, session }: AgentEntry) =>
  wasShown && !isSecret && !isOffLimits && !session.aborted
