import type { CommandArguments, CommandName, CommandOutput } from '#core/command-types.ts'
import { type CommandSpec, consequenceOf, type Contract } from '#core/contract.ts'
import { randomId } from '#core/random-id.ts'
import { validate } from '#core/schema.ts'
import { onceAgreed } from '#src/lib/asked-first.ts'
import type { ModuleClient } from './module-client.ts'
import { RpcError } from './rpc-error.ts'

/** Calls a command and answers what its contract promises. The backend checks the input. */
export const callContract = <C extends Contract, Name extends CommandName<C>>(
  client: ModuleClient,
  contract: C,
  command: Name,
  ...[input]: CommandArguments<C, Name>
) => callCommand(client, contract, command, input) as Promise<CommandOutput<C, Name>>

export type ContractClient<C extends Contract> = {
  readonly [Name in CommandName<C>]: (...input: CommandArguments<C, Name>) => Promise<CommandOutput<C, Name>>
}

/** One function for every command of the contract. */
export function createContractClient<C extends Contract>(client: ModuleClient, contract: C): ContractClient<C> {
  const calls: Record<string, unknown> = {}
  for (const command of Object.keys(contract.commands)) {
    calls[command] = (input?: unknown) => callCommand(client, contract, command, input)
  }
  return calls as ContractClient<C>
}

/** Every command that changes something carries an id, by which the backend recognises a repeated request. */
export function attachRequestId(effect: CommandSpec['effect'], input: unknown, requestId = randomId()): unknown {
  if (effect === 'read') return input
  if (input === undefined || input === null) return { requestId }
  return isPlainObject(input) && input.requestId === undefined ? { ...input, requestId } : input
}

async function callCommand(client: ModuleClient, contract: Contract, command: string, input: unknown) {
  const name = `${contract.name}.${command}`
  const spec = Object.hasOwn(contract.commands, command) ? contract.commands[command] : undefined
  if (!spec) throw new RpcError('NOT_FOUND_PROCEDURE', `Unknown command ${name}`, 404)

  const call = () => client.call(name, attachRequestId(spec.effect, input))
  const answer = await onceAgreed(consequenceOf(spec, input), call)
  if (!spec.output) return answer
  const checked = await validate(spec.output, answer)
  if (!checked.ok) throw new RpcError('INTERNAL', `Unexpected response shape from ${name}`, 500)
  return checked.value
}

const isPlainObject = (value: unknown): value is Record<string, unknown> =>
  typeof value === 'object' && value !== null && Object.getPrototypeOf(value) === Object.prototype
