import type { CommandSpec, Contract, Declaration } from '#core/contract.ts'
import type { InputOf, OutputOf } from '#core/schema.ts'
import type { AuditEntry } from '#modules/server/data.ts'
import type { Change, EventName, Payload } from './change.ts'
import type { Refusal } from './endpoint.ts'

type Input<Command> = Command extends { readonly input: infer S } ? OutputOf<S> : unknown
type Output<Command> = Command extends { readonly output: infer S } ? InputOf<S> : unknown
type Emitted<Command> = Command extends { readonly emits: readonly (infer Name)[] } ? Name : never

/** What commands that share a rule have in common. */
export type Caller<Code extends string = 'NOT_FOUND'> = Change & {
  /** The account that calls. */
  readonly userId: string
  /** One of the command's declared errors. Write `throw refuse(…)`. */
  readonly refuse: (code: Code) => Refusal
}

/** Whoever calls, whichever the command. */
export type AnyCaller = Caller<never> & { readonly spec: CommandSpec }

type Code<Command extends CommandSpec> =
  | (keyof Command['errors'] & string)
  | (Command extends { readonly move: string } ? 'MOVE_NOT_ALLOWED' : never)

type Context<D extends Declaration, Command extends CommandSpec> = Caller<Code<Command>> & {
  /** What the contract says of the command. */
  readonly spec: CommandSpec
  readonly emit: <Event extends Emitted<Command> & EventName<D>>(event: Event, payload: Payload<D, Event>) => void
}

export type Handlers<D extends Declaration> = {
  readonly [Name in keyof D['commands']]: (
    input: Input<D['commands'][Name]>,
    context: Context<D, D['commands'][Name]>,
  ) => Output<D['commands'][Name]>
}

/** What a server's log keeps of a command. It was the caller's doing unless it says otherwise. */
export type Deed = Omit<AuditEntry, 'id' | 'at' | 'by'> & { readonly by?: string }

type Changing<D extends Declaration> = {
  [Name in keyof D['commands']]: D['commands'][Name] extends { readonly effect: 'read' } ? never : Name
}[keyof D['commands']]

/** The deed that each command is, or null where a server's log keeps nothing of it. */
export type Deeds<D extends Declaration> = {
  readonly [Name in Changing<D>]: ((input: Input<D['commands'][Name]>, caller: Caller) => Deed | undefined) | null
}

/** A module's contract with its answers. */
export type Module = {
  readonly contract: Contract
  readonly handlers: Readonly<Record<string, (input: never, context: never) => unknown>>
}

/** A missing command, an undeclared error or event and a wrong answer don't compile. */
export const defineHandlers = <D extends Declaration>(contract: Contract<D>, handlers: Handlers<D>): Module => ({
  contract,
  handlers,
})
