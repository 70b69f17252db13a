import type { CommandInput, CommandName } from './command-types.ts'
import type { Contract } from './contract.ts'
import type { OutputOf } from './schema.ts'

type Names<Value> = Readonly<Record<string, Value>>
export type Row = Record<string, unknown>

/** What an optimistic change may do to the rows of a record. */
export interface OptimisticRows {
  get(key: string): Row | undefined
  has(key: string): boolean
  insert(row: Row): void
  update(key: string, edit: (draft: Row) => void): void
  delete(key: string): void
}

/**
 * Of a list that comes in pages all are read, as if they were one: by the `next` of each page, or by these fields of
 * its last row.
 */
export type Pages = 'next' | 'id' | 'createdAt|id'

export type RecordBinding<Event = string, Field = string, Reads = Names<Names<Field>>> = {
  /** The row's identity. */
  readonly key: Field
  /** Newer rows replace older ones, compared by this field. */
  readonly version: Field
  /** Read command → its input field → the row field that it filters on. */
  readonly reads: Reads
  /** Read command → how its list goes on. */
  readonly pages?: Readonly<Partial<Record<keyof Reads, Pages>>>
  readonly upserts: readonly Event[]
  readonly removes?: readonly Event[]
}

export type CommandBinding<RecordName = string, Input = never> = {
  /** The answer holds rows of this record. */
  readonly answers?: RecordName
  /** The answer names a removed row of this record. */
  readonly removes?: RecordName
  readonly optimistic?: (input: Input, collections: Names<OptimisticRows>) => void
  /** Runs at once and is never stored to be sent later: its input holds a secret. */
  readonly direct?: true
}

/** Where the topics call an input field by another name: placeholder → field, or what is made of the input. */
type TopicFields = Names<string | ((input: Row) => unknown)>

export type ViewBinding<Event = string, Command = string> = {
  /** Reads the view again when one of these events arrives on the topic that the input fills … */
  readonly events?: readonly Event[]
  /** … or one of these commands succeeds. */
  readonly commands?: readonly Command[]
  /** Hears the events also on the topics of what it shows. */
  readonly followsRows?: true
  readonly topicFields?: TopicFields
  readonly pages?: Pages
  /** What else changes the answer. */
  readonly others?: readonly OtherNews[]
}

/** Events of another module. */
export type OtherNews = {
  readonly contract: Contract
  readonly events: readonly string[]
  readonly topicFields?: TopicFields
}

export const newsOf = <C extends Contract>(
  contract: C,
  events: readonly EventName<C>[],
  topicFields?: TopicFields,
): OtherNews => ({ contract, events, topicFields })

export type RecordsBindings = {
  readonly records: Names<RecordBinding>
  readonly commands?: Names<CommandBinding>
  readonly views?: Names<ViewBinding>
}

export type RecordsSpec<C extends Contract = Contract, S = RecordsBindings> = {
  readonly contract: C
  readonly spec: S
}

/** Binds a contract to local, live data. Nothing is looked at until the records are made. */
export const recordsSpec = <C extends Contract, const S extends BindingsOf<C>>(
  contract: C,
  spec: S,
): RecordsSpec<C, S> => ({ contract, spec })

type KeyOf<T> = keyof T & string
type EventName<C extends Contract> = KeyOf<C['events']>
type FieldOf<C extends Contract, Name extends keyof C['data']> = KeyOf<OutputOf<C['data'][Name]>>
type ReadsOf<C extends Contract, Name extends keyof C['data']> = {
  readonly [Read in CommandName<C>]?: Names<FieldOf<C, Name>>
}

/** The bindings in which every name is one that the contract has. */
type BindingsOf<C extends Contract> = {
  readonly records: {
    readonly [Name in keyof C['data']]?: RecordBinding<EventName<C>, FieldOf<C, Name>, ReadsOf<C, Name>>
  }
  readonly commands?: {
    readonly [Name in CommandName<C>]?: CommandBinding<KeyOf<C['data']>, CommandInput<C, Name>>
  }
  readonly views?: {
    readonly [Name in CommandName<C>]?: ViewBinding<EventName<C>, CommandName<C>>
  }
}
