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

export type RecordBinding = {
  /** The row's identity. */
  readonly key: string
  /** Newer rows replace older ones, compared by this field. */
  readonly version: string
  /** Read command → its input field → the row field that it filters on. */
  readonly reads: Names<Names<string>>
  readonly upserts: readonly string[]
  readonly removes?: readonly string[]
}

export type CommandBinding = {
  /** The answer holds rows of this record. */
  readonly answers?: string
  /** The answer names a removed row of this record. */
  readonly removes?: string
  readonly optimistic?: (input: never, collections: Names<OptimisticRows>) => void
}

export type ViewBinding = {
  /** Reads the view again when one of these events arrives … */
  readonly events?: readonly string[]
  /** … or one of these commands succeeds. */
  readonly commands?: readonly string[]
}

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

type RecordName<C extends Contract> = keyof C['data'] & string
type EventName<C extends Contract> = keyof C['events'] & string
type FieldOf<Schema> = keyof OutputOf<Schema> & string

/** The bindings in which every name is one that the contract has. */
type BindingsOf<C extends Contract> = {
  readonly records: {
    readonly [Name in RecordName<C>]?: {
      readonly key: FieldOf<C['data'][Name]>
      readonly version: FieldOf<C['data'][Name]>
      readonly reads: { readonly [Read in CommandName<C>]?: Names<FieldOf<C['data'][Name]>> }
      readonly upserts: readonly EventName<C>[]
      readonly removes?: readonly EventName<C>[]
    }
  }
  readonly commands?: {
    readonly [Name in CommandName<C>]?: {
      readonly answers?: RecordName<C>
      readonly removes?: RecordName<C>
      readonly optimistic?: (input: CommandInput<C, Name>, collections: Names<OptimisticRows>) => void
    }
  }
  readonly views?: {
    readonly [Name in CommandName<C>]?: {
      readonly events?: readonly EventName<C>[]
      readonly commands?: readonly CommandName<C>[]
    }
  }
}
