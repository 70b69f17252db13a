import { z } from '#core/zod.ts'
import type { Contract } from '#core/contract.ts'
import { isRecord } from '#core/json-schema.ts'
import { randomId } from '#core/random-id.ts'
import type { Stop } from '#src/lib/listeners.ts'
import { waitForRetry } from '#live/retry.ts'
import { executor } from '#src/outbox/executor.ts'
import { createLeaderElection, soleLeaderElection } from '#src/outbox/leader-election.ts'
import { createOnlineDetector } from '#src/outbox/online-detector.ts'
import { MAX_RATE_LIMIT_WAITS, rateLimitWait } from '#src/outbox/rate-limit-wait.ts'
import { risingClock } from '#src/outbox/rising-clock.ts'
import { storeWrite, writeKey, type Write } from '#src/outbox/stored-writes.ts'
import { createLiveRecordsStore } from '#src/store/create-live-records-store.ts'
import type { LiveRecordsStore } from '#src/store/live-records-store.ts'
import { asError, errorCode } from '../record-errors.ts'
import { change, type Step } from '../rows/open-changes.ts'
import type { Rows } from '../rows/rows.ts'
import { isFinalError } from './final-error.ts'
import { orAborted } from './or-aborted.ts'
import { openWriteChannel, type Outcome } from './write-messages.ts'

/** One call of a command, as it was asked for. */
export type Command = {
  readonly name: string
  readonly input: unknown
  readonly requestId: string
  readonly startedAt: number
}

type Commands = {
  /** One attempt, which also takes the answer into the rows. */
  readonly call: (command: Command, signal: AbortSignal) => Promise<unknown>
  readonly takeAnswer: (name: string, answer: unknown) => void
}

export type OfflineWrites = {
  /** Stores the write with the changes that it shows, and settles with its outcome, whichever window sends it. */
  readonly send: (command: Command, steps: readonly Step[], signal: AbortSignal) => Promise<unknown>
  /** Drops the writes from before the given time. */
  readonly clear: (time: number) => void
  /** What is stored stays, for the next window that leads. */
  readonly dispose: Stop
}

const storedChange = z.object({
  rows: z.string(),
  type: z.enum(['insert', 'update', 'delete']),
  key: z.string(),
  set: z.record(z.string(), z.unknown()).optional(),
  unset: z.array(z.string()).optional(),
})

/** Writes that outlast reloads and lost connections. All windows store theirs in one place, and one of them sends. */
export function createOfflineWrites(
  contract: Contract,
  rows: readonly Rows[],
  persistence: LiveRecordsStore | undefined,
  { call, takeAnswer }: Commands,
): OfflineWrites {
  const module = contract.name
  const store = persistence ?? createLiveRecordsStore({ dbName: `offline-transactions:${module}` })
  const storage = store.offlineStorage(module)
  const detector = createOnlineDetector()
  const clock = risingClock()
  /** Who waits for another window, by request id. */
  const waiting = new Map<string, (outcome: Outcome) => void>()
  let sending: { readonly write: Write; readonly controller: AbortController } | undefined

  const isFinal = (error: unknown, write: Write) =>
    isFinalError(error, contract.commands[commandOf(module, write).name]?.errors ?? {})

  /** Sends a write for whichever window made it, and waits in place where the backend says for how long. */
  const run = async (write: Write) => {
    const controller = new AbortController()
    const { signal } = controller
    const { idempotencyKey: requestId } = write
    sending = { write, controller }
    for (let waits = 0; ; waits++) {
      try {
        const value = await call(commandOf(module, write), signal)
        tell({ type: 'settled', requestId, ok: true, value })
        return value
      } catch (error) {
        const wait = waits < MAX_RATE_LIMIT_WAITS ? rateLimitWait(error) : undefined
        if (wait !== undefined) {
          await waitForRetry(wait, signal)
          continue
        }
        const { message } = asError(error)
        if (isFinal(error, write)) tell({ type: 'settled', requestId, ok: false, message, code: errorCode(error) })
        throw error
      }
    }
  }

  /** Shows what a stored write changed. */
  const restore = ({ mutations, createdAt }: Write): Stop => {
    clock(Date.parse(createdAt)) // new writes come after it, also when the computer's clock was set back since
    const shown = change(() => {
      for (const { rows: id, ...rowChange } of mutations.flatMap(stored => storedChange.safeParse(stored).data ?? [])) {
        rows.find(collection => collection.id === id)?.apply(rowChange)
      }
    })
    return shown.drop
  }

  const open = async () => {
    const isShared = await store.isShared()
    const election = isShared ? createLeaderElection(`offline-executor-leader:${module}`) : soleLeaderElection()
    const retry = (error: unknown, write: Write) => !isFinal(error, write)
    return { election, queue: executor({ storage, election, detector, run, retry, restore }) }
  }
  const opening = open()
  const load = async () => (await opening).queue.load()

  const channel = openWriteChannel(module, message => {
    if (message.type === 'settled') waiting.get(message.requestId)?.(message)
    else void load()
  })
  const tell = (outcome: Outcome) => {
    waiting.get(outcome.requestId)?.(outcome)
    channel.post(outcome)
  }

  /** Gives a write to the window that leads. Nothing when that window wouldn't find it. */
  const handOver = async (command: Command, write: Write, signal: AbortSignal) => {
    const outcome = new Promise<Outcome>(resolve => waiting.set(command.requestId, resolve))
    try {
      if (!(await storeWrite(storage, write))) return undefined
      if (signal.aborted) await storage.delete(writeKey(write.id))
      signal.throwIfAborted()
      channel.post({ type: 'wakeup' })
      void load() // this window may lead by now
      return await orAborted(outcome, signal)
    } finally {
      waiting.delete(command.requestId)
    }
  }

  return {
    async send(command, steps, signal) {
      const { queue } = await opening
      await queue.started
      const write = writeOf(module, command, steps, clock())
      const outcome = queue.leads() ? undefined : await handOver(command, write, signal)
      signal.throwIfAborted()
      if (!outcome) return queue.add(write)
      if (!outcome.ok) throw Object.assign(new Error(outcome.message), { code: outcome.code })
      takeAnswer(command.name, outcome.value)
      return outcome.value
    },
    clear(time) {
      const reason = new Error('Session cleared')
      const isOver = (write: Write) => Date.parse(write.createdAt) <= time
      if (sending && isOver(sending.write)) sending.controller.abort(reason)
      void opening.then(({ queue }) => queue.reject(isOver, reason))
    },
    dispose() {
      sending?.controller.abort(new Error('Disposed'))
      channel.close()
      detector.dispose()
      void opening.then(({ queue, election }) => {
        queue.dispose()
        election.dispose?.()
      })
      if (!persistence) store.close()
    },
  }
}

const writeOf = (
  module: string,
  { name, input, requestId }: Command,
  steps: readonly Step[],
  createdAt: number,
): Write => ({
  id: randomId(),
  mutationFnName: `${module}.${name}`,
  mutations: steps.map(({ collection, change }) => ({ rows: collection, ...change })),
  keys: steps.map(({ collection, change }) => `${collection}/${change.key}`),
  idempotencyKey: requestId,
  createdAt: new Date(createdAt).toISOString(),
  retryCount: 0,
  nextAttemptAt: createdAt,
  metadata: { input },
  version: 1,
})

const commandOf = (module: string, { mutationFnName, metadata, idempotencyKey, createdAt }: Write): Command => ({
  name: mutationFnName.slice(module.length + 1),
  input: isRecord(metadata) ? metadata.input : undefined,
  requestId: idempotencyKey,
  startedAt: Date.parse(createdAt),
})
