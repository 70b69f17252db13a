import type { CommandInput, CommandName, CommandOutput } from '#core/command-types.ts'
import type { CommandSpec, Contract } from '#core/contract.ts'
import { isRecord } from '#core/json-schema.ts'
import { validateNow } from '#core/schema.ts'
import { checked, type MakeChange } from './change.ts'
import { json, Refusal, signInFirst, type Endpoint } from './endpoint.ts'
import type { Caller, Module } from './handlers.ts'
import { knownAnswer, rememberAnswer } from './repeated.ts'

/** Runs `<module>.<command>` for a person, in one step. `at` dates it back. */
export type RunCommand = (userId: string, name: string, input: unknown, at?: Date) => unknown

/** The same for who knows the contract. */
export const callerOf =
  (run: RunCommand) =>
  <C extends Contract, Name extends CommandName<C>>(
    userId: string,
    contract: C,
    command: Name,
    input: CommandInput<C, Name>,
    at?: Date,
  ) =>
    run(userId, `${contract.name}.${command}`, input, at) as CommandOutput<C, Name>
export type Call = ReturnType<typeof callerOf>

/**
 * Looks at a command before it is done, while what it takes away still has a name. What it answers is called when the
 * command has changed something.
 */
type Log = (name: string, input: unknown, caller: Caller) => (() => void) | undefined

export function commandsOf(modules: readonly Module[], change: MakeChange, log?: Log): RunCommand {
  const byName = new Map(modules.map(module => [module.contract.name, module]))

  return (userId, name, sent, at) => {
    const [moduleName = '', command = ''] = name.split('.')
    const { contract, handlers = {} } = byName.get(moduleName) ?? {}
    const spec = contract?.commands[command]
    const handler = Object.hasOwn(handlers, command) ? handlers[command] : undefined
    if (!spec || !handler) throw new Refusal(404, 'NOT_FOUND_PROCEDURE', `Unknown command ${name}`)

    const { requestId, ...fields } = isRecord(sent) ? sent : {}
    const repeatable = spec.effect !== 'read' && typeof requestId === 'string'
    const key = repeatable ? `${userId} ${name} ${requestId}` : undefined

    return change(context => {
      const known = key && knownAnswer(context.store, key)
      if (known) return known.answer

      const input = validInput(spec, fields)
      const caller = {
        ...context,
        userId,
        spec,
        refuse: (code: string) => refusal(spec, code),
        emit: (event: string, payload: unknown) => context.publish(contract, event, payload),
      }
      const note = log?.(name, input, caller)
      const given = handler(input as never, caller as never)
      if (context.store.hasWritten()) note?.()
      const answer = spec.output ? checked(spec.output, given, `The answer of ${name}`) : (given ?? null)
      if (key) rememberAnswer(context.store, key, answer, contract.requestIds?.keepHours ?? 0)
      return answer
    }, at)
  }
}

/** `POST /orpc/<module>/<command>` */
export const answerCommands =
  (run: RunCommand, personOf: (token: string | undefined) => string | undefined): Endpoint =>
  async ask => {
    const userId = personOf(ask.token)
    if (!userId) throw signInFirst()
    const [, , module, command] = ask.url.pathname.split('/')
    return json(run(userId, `${module}.${command}`, await ask.json()))
  }

function validInput({ input }: CommandSpec, fields: unknown): unknown {
  if (!input) return fields
  const validation = validateNow(input, fields)
  if (validation.ok) return validation.value
  throw new Refusal(400, 'INVALID_INPUT', 'That input isn’t valid', { issues: validation.issues })
}

/** Every command that moves a record's state has it, without declaring it. */
const moveNotAllowed = { status: 409, message: 'This can’t be done in its present state' }

function refusal({ errors, move }: CommandSpec, code: string): Refusal {
  const error = move && code === 'MOVE_NOT_ALLOWED' ? moveNotAllowed : errors[code]
  if (!error) throw new Error(`The command declares no error ${code}`)
  return new Refusal(error.status, code, error.message)
}
