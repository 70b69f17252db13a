import { consequenceOf, type Contract } from '#core/contract.ts'
import { fieldsOf, isRecord } from '#core/json-schema.ts'
import { randomId } from '#core/random-id.ts'
import { stableJson } from '#core/stable-json.ts'
import type { CommandBinding } from '#core/records-spec.ts'
import { onceAgreed } from '#src/lib/asked-first.ts'
import { createTurns } from '#src/lib/in-turn.ts'
import type { Stop } from '#src/lib/listeners.ts'
import { SessionEndedError } from '#src/lib/session-scope.ts'
import { risingClock } from '#src/outbox/rising-clock.ts'
import { checkedCall } from '../checked-call.ts'
import type { Collection } from '../collections/collection.ts'
import { asError, errorCode } from '../record-errors.ts'
import type { RecordsOptions } from '../records-options.ts'
import { change } from '../rows/open-changes.ts'
import type { CommandListeners } from '../view.ts'
import { createOfflineWrites, type Command } from './offline-writes.ts'
import { requestNews } from './request-news.ts'
import { orAborted } from '#src/lib/or-aborted.ts'
import { inputFor, replacedBy } from './overtaken.ts'
import { thingsOfWrite } from './write-things.ts'

export type CommandError = Error & { readonly code: string; readonly requestId: string }
export type CommandResult<Answer = unknown> =
  | { readonly ok: true; readonly value: Answer }
  | { readonly ok: false; readonly error: CommandError }

export type RunningCommand<Answer = unknown> = {
  /** By which the backend recognises a repeated request. */
  readonly requestId: string
  /** The command's answer; rejects with a `CommandError`. */
  readonly settled: Promise<Answer>
  /** The same for those who don't want to catch: it never rejects. */
  readonly result: Promise<CommandResult<Answer>>
}
export type CommandOptions = {
  readonly requestId?: string
  /**
   * The record as it was, or null for a new one. Where somebody else has changed the same since, nothing is sent, and it
   * fails as overtaken.
   */
  readonly replaces?: object | null
  /** Runs at once and fails when the backend can't be reached, for who waits for the outcome. */
  readonly direct?: boolean
  /** Ends the waiting for an answer. */
  readonly signal?: AbortSignal
  /** How long the answer may take, when that is more than usual. */
  readonly maxMs?: number
}

type Commands = {
  readonly run: (name: string, input: unknown, options?: CommandOptions) => RunningCommand
  readonly dispose: Stop
}

/** Sends commands and lets their answers, and what they change at once, show in the rows. */
export function createCommands(
  contract: Contract,
  bindings: Readonly<Record<string, CommandBinding>>,
  collections: Readonly<Record<string, Collection>>,
  options: RecordsOptions,
  listeners: CommandListeners,
): Commands {
  const { client, persistence, offline } = options
  const rows = Object.fromEntries(Object.entries(collections).map(([record, { rows }]) => [record, rows]))
  const clock = risingClock()
  const running = new Map<Command, AbortController>()
  const inTurn = createTurns()
  let disposed = false

  /** Also what is never stored waits for its turn: a change that overtakes an earlier one would be undone by it. */
  const call = (command: Command, signal: AbortSignal) => {
    const { name, input } = command
    const attempt = () => orAborted(ask(command, signal), signal)
    return isWrite(name) ? inTurn(thingsOfWrite({ keys: [], metadata: { input } }).filter(Boolean), attempt) : attempt()
  }

  const ask = async (command: Command, signal: AbortSignal) => {
    signal.throwIfAborted()
    const { name, input, replaces, requestId, maxMs } = command
    const named = (fields: unknown) => ({ ...(isRecord(fields) && fields), requestId })
    const renew = replaces === undefined ? undefined : async () => named(await currentInput(command, replaces))
    const answer = await checkedCall(client, contract, name, named(input), { maxMs, renew })
    signal.throwIfAborted()
    if (renew) left.set(stableJson(readInput(input)), answer)
    takeAnswer(name, answer)
    requestNews.tell(requestId, 'done')
    return answer
  }

  const reader = contract.commands.get ? 'get' : 'read'
  /** What the record is read by. */
  const readInput = (input: unknown) => {
    const fields = fieldsOf(contract.json.commands[reader]?.input)
    return Object.fromEntries(Object.entries(isRecord(input) ? input : {}).filter(([field]) => fields?.has(field)))
  }
  /** Records as this page has left them: a view hears of that late. */
  const left = new Map<string, unknown>()

  /** Compares with what stands there by now: on a bad line the page hears of it late. */
  const currentInput = async ({ name, input }: Command, replaces: object | null) => {
    const ids = readInput(input)
    const now = await checkedCall(client, contract, reader, ids).catch((error: unknown) => {
      if (replaces === null && errorCode(error) === 'NOT_FOUND') return undefined
      throw error
    })
    try {
      return inputFor(contract, name, input, replaces, now, left.get(stableJson(ids)))
    } catch (error) {
      takeAnswer(name, now)
      throw error
    }
  }

  const takeAnswer = (name: string, answer: unknown) => {
    const { answers, removes } = bindings[name] ?? {}
    if (answers) collections[answers]?.apply(answer, contract.json.commands[name]?.output)
    if (removes) collections[removes]?.drop(answer)
    listeners.tell(name)
  }

  const isWrite = (name: string) => contract.commands[name]?.effect !== 'read'
  const isRunning = (requestId: string) => [...running.keys()].some(command => command.requestId === requestId)
  const isStorable = ([name, { direct, optimistic }]: [string, CommandBinding]) =>
    !direct && (isWrite(name) || optimistic !== undefined)
  const writes =
    offline && Object.entries(bindings).some(isStorable)
      ? createOfflineWrites(contract, Object.values(rows), options, { call, takeAnswer })
      : undefined

  const start = async (command: Command, { direct, signal: given }: CommandOptions) => {
    if (disposed) throw new Error('Disposed')
    const { name, input, requestId } = command
    const { optimistic, direct: holdsSecret } = bindings[name] ?? {}
    // The records spec has typed the function for the input of this very command.
    const shown = optimistic && change(() => optimistic(input as never, rows))
    const changes = shown ? shown.steps.length > 0 : isWrite(name)
    const isQueued = writes && !direct && !holdsSecret && changes && !isRunning(requestId)
    const controller = new AbortController()
    const signal = given ? AbortSignal.any([given, controller.signal]) : controller.signal
    running.set(command, controller)
    try {
      return await orAborted(
        isQueued ? writes.send(command, shown?.steps ?? [], signal) : call(command, signal),
        signal,
      )
    } finally {
      // The answer's rows are there by now: the other way round the old values would flash up.
      shown?.drop()
      running.delete(command)
    }
  }

  /** Ends what began before the given time, or all: it belongs to a person who has signed out. */
  const clear = (time = Infinity) => {
    left.clear()
    cancel(new SessionEndedError(), time)
    writes?.clear(time)
  }
  const cancel = (reason: Error, time = Infinity) => {
    for (const [{ startedAt }, controller] of running) if (startedAt <= time) controller.abort(reason)
  }
  const stopListening = persistence?.subscribeClear(clear)

  return {
    run(name, input, options = {}) {
      const { requestId = randomId() } = options
      const fail = (reason: unknown): never => {
        throw commandError(reason, requestId)
      }
      const spec = contract.commands[name]
      const replaces = options.replaces && replacedBy(contract, name, input, options.replaces)
      const begin = () => start({ ...options, name, input, replaces, requestId, startedAt: clock() }, options)
      const settled = onceAgreed(spec ? consequenceOf(spec, input) : null, begin).catch(fail)
      const result = settled.then(
        value => ({ ok: true as const, value }),
        (error: CommandError) => ({ ok: false as const, error }),
      )
      return { requestId, settled, result }
    },
    dispose() {
      disposed = true
      cancel(new Error('Disposed'))
      stopListening?.()
      writes?.dispose()
    },
  }
}

function commandError(reason: unknown, requestId: string): CommandError {
  const error = asError(reason)
  // The browser's own errors have a `code` that can't be written.
  const own = error instanceof DOMException ? new Error(error.message, { cause: error }) : error
  return Object.assign(own, { code: errorCode(error), requestId })
}
