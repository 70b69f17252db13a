import { z } from '#core/zod.ts'
import type { Contract } from '#core/contract.ts'
import { isRecord } from '#core/json-schema.ts'
import { randomId } from '#core/random-id.ts'
import type { Stop } from '#live/live-transport.ts'
import { waitForRetry } from '#live/retry.ts'
import { executor } from '#src/outbox/executor.ts'
import { createLeaderElection, soleLeaderElection } from '#src/outbox/leader-election.ts'
import { createOnlineDetector } from '#src/outbox/online-detector.ts'
import { MAX_RATE_LIMIT_WAITS, rateLimitWait } from '#src/outbox/rate-limit-wait.ts'
import { storeWrite, writeKey, type Write } from '#src/outbox/stored-writes.ts'
import { createLiveRecordsStore } from '#src/store/create-live-records-store.ts'
import type { LiveRecordsStore } from '#src/store/live-records-store.ts'
import { isFinalError } from './final-error.ts'
import { change, type Step } from './open-changes.ts'
import { asError, errorCode } from './record-errors.ts'
import type { Rows } from './rows.ts'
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
  readonly call: (command: Command) => Promise<unknown>
  readonly takeAnswer: (name: string, answer: unknown) => void
  /** Why a command no longer counts. */
  readonly endOf: (command: Pick<Command, 'startedAt'>) => Error | undefined
}

export type OfflineWrites = {
  /** Stores the write with the changes that it shows, and settles with its outcome, whichever window sends it. */
  readonly send: (command: Command, steps: readonly Step[]) => Promise<unknown>
  /** Drops the writes that no longer count. */
  readonly clear: () => void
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

type Waiting = {
  readonly command: Command
  readonly resolve: (value: unknown) => void
  readonly reject: (error: Error) => void
}

/** Writes that outlast reloads and lost connections. All windows store theirs in one place, and one of them sends. */
export function createOfflineWrites(
  contract: Contract,
  rows: readonly Rows[],
  persistence: LiveRecordsStore | undefined,
  { call, takeAnswer, endOf }: Commands,
): OfflineWrites {
  const module = contract.name
  const store = persistence ?? createLiveRecordsStore({ dbName: `offline-transactions:${module}` })
  const storage = store.offlineStorage(module)
  const detector = createOnlineDetector()
  /** Commands of this window that another one sends. */
  const waiting = new Map<string, Waiting>()
  const ended = new AbortController()

  const commandOf = ({ mutationFnName, metadata, idempotencyKey, createdAt }: Write): Command => ({
    name: mutationFnName.slice(module.length + 1),
    input: isRecord(metadata) ? metadata.input : undefined,
    requestId: idempotencyKey,
    startedAt: Date.parse(createdAt),
  })
  const isFinal = (error: unknown, { name }: Command) => isFinalError(error, contract.commands[name]?.errors ?? {})

  /** Sends a write for whichever window made it, and waits in place where the backend says for how long. */
  const run = async (write: Write) => {
    const command = commandOf(write)
    const { requestId } = command
    for (let waits = 0; ; waits++) {
      try {
        const value = await call(command)
        tell({ type: 'settled', requestId, ok: true, value })
        return value
      } catch (error) {
        const wait = waits < MAX_RATE_LIMIT_WAITS ? rateLimitWait(error) : undefined
        if (wait !== undefined) {
          await waitForRetry(wait, ended.signal)
          continue
        }
        const { message } = asError(error)
        if (isFinal(error, command)) tell({ type: 'settled', requestId, ok: false, message, code: errorCode(error) })
        throw error
      }
    }
  }

  /** Shows what a stored write changed. */
  const restore = ({ mutations }: Write): Stop => {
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
    const retry = (error: unknown, write: Write) => {
      const command = commandOf(write)
      return !endOf(command) && !isFinal(error, command)
    }
    return { election, queue: executor({ storage, election, detector, run, retry, restore }) }
  }
  const opening = open()
  const load = async () => (await opening).queue.load()

  const settle = (outcome: Outcome) => {
    const command = waiting.get(outcome.requestId)
    if (outcome.ok) command?.resolve(outcome.value)
    else command?.reject(Object.assign(new Error(outcome.message), { code: outcome.code }))
  }
  const channel = openWriteChannel(module, message => {
    if (message.type === 'settled') settle(message)
    else void load()
  })
  const tell = (outcome: Outcome) => {
    settle(outcome)
    channel.post(outcome)
  }

  /** Gives a write to the window that leads. Nothing when that window wouldn't find it. */
  const handOver = async (command: Command, write: Write) => {
    const outcome = new Promise<unknown>((resolve, reject) => {
      waiting.set(command.requestId, { command, resolve, reject })
    })
    outcome.catch(() => {}) // it may come before anybody awaits it
    try {
      if (!(await storeWrite(storage, write))) return undefined
      const end = endOf(command)
      if (end) {
        await storage.delete(writeKey(write.id))
        throw end
      }
      channel.post({ type: 'wakeup' })
      void load() // this window may lead by now
      const value = await outcome
      takeAnswer(command.name, value)
      return { value }
    } finally {
      waiting.delete(command.requestId)
    }
  }

  return {
    async send(command, steps) {
      const write = writeOf(module, command, steps)
      const { queue } = await opening
      if (!queue.leads()) await queue.started
      const sent = queue.leads() ? undefined : await handOver(command, write)
      if (sent) return sent.value
      const end = endOf(command)
      if (end) throw end
      return queue.add(write)
    },
    clear() {
      for (const { command, reject } of waiting.values()) {
        const end = endOf(command)
        if (end) reject(end)
      }
      const isOver = (write: Write) => endOf(commandOf(write)) !== undefined
      void opening.then(({ queue }) => queue.reject(isOver, new Error('Session cleared')))
    },
    dispose() {
      ended.abort()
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

const writeOf = (module: string, { name, input, requestId, startedAt }: Command, steps: readonly Step[]): Write => ({
  id: randomId(),
  mutationFnName: `${module}.${name}`,
  mutations: steps.map(({ collection, change }) => ({ rows: collection, ...change })),
  keys: steps.map(({ collection, change }) => `${collection}/${change.key}`),
  idempotencyKey: requestId,
  createdAt: new Date(startedAt).toISOString(),
  retryCount: 0,
  nextAttemptAt: startedAt,
  metadata: { input },
  version: 1,
})
