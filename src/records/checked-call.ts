import type { Contract } from '#core/contract.ts'
import type { CallOptions, ModuleClient } from '#frontend/live/module-client.ts'
import { checkShape } from './check-shape.ts'

/** Calls a command of the contract, and checks what it answers. */
export async function checkedCall(
  client: ModuleClient,
  contract: Contract,
  command: string,
  input: unknown,
  options: CallOptions = {},
) {
  const name = `${contract.name}.${command}`
  const hasOptions = Object.values(options).some(Boolean)
  const answer = await (hasOptions ? client.call(name, input, options) : client.call(name, input))
  const schema = contract.commands[command]?.output
  return schema ? checkShape(schema, answer, `${name} answer`) : answer
}
