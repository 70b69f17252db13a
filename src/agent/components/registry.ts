import type { ComponentInstance } from '#kit/core/declaring/component-instance.ts'
import { createKeptRefs } from './kept-refs.ts'
import { createOffPageRecords } from './off-page.ts'
import type { AgentEntry } from './shown-component.ts'

/** Every mounted component of the page, as agents know it. */
export const agentRegistry = createRegistry()

function createRegistry() {
  const byRef = new Map<string, AgentEntry>()
  const byId = new Map<string, AgentEntry>()
  const offPage = createOffPageRecords()
  let count = 0
  const keptRefs = createKeptRefs(() => count)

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
    /** The component is still there, but behind something closed. */
    noteOffPage: (entry: AgentEntry, state: object) => {
      if (entry.key !== undefined && isRemembered(entry)) offPage.note(entry, state)
    },
    /** Gives what takes the component out again. */
    add: (instance: ComponentInstance): (() => void) => {
      const { id, declaration } = instance
      const entry: AgentEntry = {
        ref: `c${++count}`,
        id,
        component: declaration.name,
        declaration,
        instance: (instance.reference ??= new WeakRef(instance)),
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
      byRef.set(entry.ref, entry)
      byId.set(id, entry)
      return () => remove(entry)
    },
    /** In the order in which the components came. */
    entries: (): Iterable<AgentEntry> => byRef.values(),
    get: (ref: string): AgentEntry | undefined => byRef.get(ref),
    getById: (id: string): AgentEntry | undefined => byId.get(id),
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

const isRemembered = ({ wasShown, isSecret, isOffLimits }: AgentEntry) => wasShown && !isSecret && !isOffLimits
