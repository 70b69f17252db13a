import type { Schema } from '#core/schema.ts'

/** A named value that the main process and all windows share. */
export type StoreDefinition<Value = unknown> = {
  /** Fills in missing members that have defaults and drops those it doesn't know. */
  readonly schema: Schema<unknown, Value>
  /** Holds when nothing valid is saved. */
  readonly initial: Value
  /** False keeps the value in memory only. */
  readonly persist?: boolean
}

export type StoreTable = Readonly<Record<string, StoreDefinition>>

export type StoreService<Stores extends StoreTable = StoreTable> = {
  get<Name extends keyof Stores>(name: Name): Stores[Name]['initial']
  /** Throws, and changes nothing, when the new value fails the store's schema. */
  update<Name extends keyof Stores>(
    name: Name,
    change: (value: Stores[Name]['initial']) => Stores[Name]['initial'],
  ): void
  /** Gives the function that stops listening. */
  subscribe<Name extends keyof Stores>(name: Name, listener: (value: Stores[Name]['initial']) => void): () => void
}

export const defineStore = <Value>(definition: StoreDefinition<Value>): StoreDefinition<Value> => definition
