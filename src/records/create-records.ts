import type { CommandInput, CommandName, CommandOutput, DeclaredInput } from '#core/command-types.ts'
import type { Contract } from '#core/contract.ts'
import type { RecordsSpec, Row, ViewBinding } from '#core/records-spec.ts'
import type { OutputOf } from '#core/schema.ts'
import { stableJson } from '#core/stable-json.ts'
import { createListeners, type Stop } from '#src/lib/listeners.ts'
import { createCollection } from './collections/collection.ts'
import { createCommands, type CommandOptions, type RunningCommand } from './commands/commands.ts'
import { logFailure } from './record-errors.ts'
import type { RecordsOptions } from './records-options.ts'
import type { Rows } from './rows/rows.ts'
import { createView, type CommandListeners, type View } from './view.ts'

/** The names that a records spec binds as its records, commands or views. */
type Bound<S, Part extends string> = S extends { readonly [P in Part]: infer Names } ? keyof Names & string : never
export type BoundViews<C extends Contract, S> = Bound<S, 'views'> & CommandName<C>
type RowOf<Schema> = OutputOf<Schema> extends Row ? OutputOf<Schema> : Row
type Run<Input, Answer> = {} extends Input
  ? (input?: Input, options?: CommandOptions) => RunningCommand<Answer>
  : (input: Input, options?: CommandOptions) => RunningCommand<Answer>

/** A module's live data, as its records spec binds it. */
export type Records<C extends Contract = Contract, S = unknown> = {
  readonly collections: { readonly [Name in Bound<S, 'records'>]: Rows<RowOf<C['data'][Name]>> }
  readonly commands: {
    readonly [Name in Bound<S, 'commands'> & CommandName<C>]: Run<
      DeclaredInput<C['commands'][Name]>,
      CommandOutput<C, Name>
    >
  }
  /** The same input always gives the same view. */
  readonly views: {
    readonly [Name in BoundViews<C, S>]: (input: CommandInput<C, Name>) => View<CommandOutput<C, Name>>
  }
  /** Cancels the commands. What is followed ends with its last follower. */
  readonly dispose: Stop
}

export function createRecords<C extends Contract, S>(spec: RecordsSpec<C, S>, options: RecordsOptions): Records<C, S>
export function createRecords({ contract, spec }: RecordsSpec, options: RecordsOptions) {
  const listeners: CommandListeners = createListeners()
  const collections = mapMembers(spec.records, (binding, record) =>
    createCollection(contract, record, binding, options),
  )
  const bindings = spec.commands ?? {}
  const commands = createCommands(contract, bindings, collections, options, listeners)
  return {
    collections: mapMembers(collections, ({ rows }) => rows),
    commands: mapMembers(
      bindings,
      (_, name) => (input: unknown, runOptions?: CommandOptions) => commands.run(name, input, runOptions),
    ),
    views: mapMembers(spec.views ?? {}, (binding, name) => viewReader(contract, name, binding, options, listeners)),
    dispose() {
      commands.dispose()
      for (const { dispose } of Object.values(collections)) dispose()
    },
  }
}

function viewReader(
  contract: Contract,
  name: string,
  binding: ViewBinding,
  options: RecordsOptions,
  listeners: CommandListeners,
) {
  const views = new Map<string, View>()
  options.persistence?.loadViews().catch(logFailure(`${contract.name}.${name}`))
  return (input: unknown): View => {
    const key = stableJson(input)
    const known = views.get(key)
    if (known) return known
    const view = createView(contract, name, binding, input, options, listeners)
    views.set(key, view)
    return view
  }
}

const mapMembers = <From, To>(members: Readonly<Record<string, From>>, map: (member: From, name: string) => To) =>
  Object.fromEntries(Object.entries(members).map(([name, member]) => [name, map(member, name)]))
