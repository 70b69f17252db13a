import type { Contract } from './contract.ts'
import type { InputOf, OutputOf } from './schema.ts'

export type CommandName<C extends Contract> = keyof C['commands'] & string

/** What a caller hands in: defaults can be left out. */
export type CommandInput<C extends Contract, Name extends CommandName<C>> = C['commands'][Name] extends {
  readonly effect: 'read'
}
  ? DeclaredInput<C['commands'][Name]>
  : DeclaredInput<C['commands'][Name]> & { readonly requestId?: string }

/** The input as an argument, which can be left out where nothing has to be said. */
export type CommandArguments<C extends Contract, Name extends CommandName<C>> =
  {} extends CommandInput<C, Name> ? [input?: CommandInput<C, Name>] : [input: CommandInput<C, Name>]

/** The checked answer. */
export type CommandOutput<C extends Contract, Name extends CommandName<C>> = C['commands'][Name] extends {
  readonly output: infer Output
}
  ? OutputOf<Output>
  : unknown

/** The input as the contract declares it, without the id of the request. */
export type DeclaredInput<Command> = Command extends { readonly input: infer Input } ? InputOf<Input> : object
