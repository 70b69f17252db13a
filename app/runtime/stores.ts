import { validateNow, type Schema } from '#core/schema.ts'
import { checked } from './checked.ts'
import type { JsonFile } from './json-file.ts'
import { Failure } from './procedure.ts'
import { safely } from '#src/lib/listeners.ts'

/** A named value that the main process and all windows share. */
export type StoreDefinition<Value = unknown> = {
  /** Fills in missing members that have defaults and drops those it doesn't know. */
  readonly schema: Schema<unknown, Value>
  /** Holds when nothing valid is saved. */
  readonly initial: Value
  /** False keeps the value in memory only. */
  readonly persist?: boolean
  /** Members that are kept when the saved value as a whole isn't valid. */
  readonly lasting?: readonly string[]
}

export type StoreTable = Readonly<Record<string, StoreDefinition>>
type ValueOf<Stores extends StoreTable, Name extends keyof Stores> = Stores[Name]['initial']

export type StoreService<Stores extends StoreTable = StoreTable> = {
  get<Name extends keyof Stores & string>(name: Name): ValueOf<Stores, Name>
  /**
   * Throws, and changes nothing, when the new value fails the store's schema. The failure `UNSAVED` leaves the new one
   * in place for this run.
   */
  update<Name extends keyof Stores & string>(
    name: Name,
    change: (value: ValueOf<Stores, Name>) => ValueOf<Stores, Name>,
  ): void
  /** Gives the function that stops listening. */
  subscribe<Name extends keyof Stores & string>(
    name: Name,
    listener: (value: ValueOf<Stores, Name>) => void,
  ): () => void
}

/** How the runtime itself handles its stores: by any name, with values that a page may have sent. */
export type OpenStores = {
  /** Takes over what was saved. */
  readonly load: () => void
  readonly get: (name: string) => unknown
  readonly set: (name: string, value: unknown) => void
  readonly subscribe: (name: string, listener: (value: unknown) => void) => () => void
}

export const defineStore = <Value>(definition: StoreDefinition<Value>): StoreDefinition<Value> => definition

/** `tellWindows` hears of every change, before the listeners do. */
export function openStores(
  stores: StoreTable,
  file: JsonFile,
  tellWindows: (name: string, value: unknown) => void,
): OpenStores {
  const open = new Map(
    Object.entries(stores).map(([name, definition]) => [
      name,
      { definition, value: definition.initial, listeners: new Set<{ tell(value: unknown): void }>() },
    ]),
  )
  const find = (name: string) => {
    const store = open.get(name)
    if (!store) throw new Error(`There is no store ${name}`)
    return store
  }

  function tell(name: string, value: unknown) {
    const store = find(name)
    tellWindows(name, value)
    for (const listener of store.listeners) {
      // A listener that changed the store again has told everybody the newer value.
      if (store.value !== value) return
      safely(() => listener.tell(value))
    }
  }

  return {
    load() {
      for (const [name, store] of open)
        if (store.definition.persist !== false) store.value = savedValue(store.definition, file.get(name))
    },
    get: name => find(name).value,
    set(name, given) {
      const store = find(name)
      const value = checked(store.definition.schema, given)
      store.value = value
      try {
        if (store.definition.persist !== false) file.set(name, value)
      } catch (error) {
        console.error(`Couldn't save ${name}`, error)
        throw new Failure('UNSAVED')
      } finally {
        tell(name, value)
      }
    },
    subscribe(name, tell) {
      const { listeners } = find(name)
      const listener = { tell }
      listeners.add(listener)
      return () => void listeners.delete(listener)
    },
  }
}

function savedValue({ schema, initial, lasting = [] }: StoreDefinition, saved: unknown): unknown {
  const whole = validateNow(schema, saved)
  if (whole.ok) return whole.value
  const kept = Object.entries(Object(saved ?? {})).filter(([member]) => lasting.includes(member))
  const rest = validateNow(schema, Object.assign({}, initial, Object.fromEntries(kept)))
  return rest.ok ? rest.value : initial
}

/** The same stores as the application knows them. */
export const storeService = <Stores extends StoreTable>(stores: OpenStores): StoreService<Stores> => ({
  get: name => stores.get(name),
  update: (name, change) => stores.set(name, change(stores.get(name))),
  subscribe: (name, listener) => stores.subscribe(name, listener),
})
