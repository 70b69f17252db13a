import type { Contract } from '#core/contract.ts'
import { isRecord } from '#core/json-schema.ts'
import { randomId } from '#core/random-id.ts'
import { waitForRetry } from '#live/retry.ts'
import type { Stop } from '#src/lib/listeners.ts'
import { SessionEndedError } from '#src/lib/session-scope.ts'
import { executor } from '#src/outbox/executor.ts'
import { createLeaderElection, sharedLeaderElection, soleLeaderElection } from '#src/outbox/leader-election.ts'
import { createOnlineDetector, sharedOnlineDetector } from '#src/outbox/online-detector.ts'
import { MAX_RATE_LIMIT_WAITS, rateLimitWait } from '#src/outbox/rate-limit-wait.ts'
import { risingClock } from '#src/outbox/rising-clock.ts'
import { readWrites, storeWrite, writeKey, type Write } from '#src/outbox/stored-writes.ts'
import { createLiveRecordsStore } from '#src/store/create-live-records-store.ts'
import { asError, errorCode, logFailure } from '../record-errors.ts'
import type { RecordsOptions } from '../records-options.ts'
import type { Step } from '../rows/open-changes.ts'
import type { Rows } from '../rows/rows.ts'
import { afterFault } from './backend-fault.ts'
import { isFinalError } from './final-error.ts'
import { orAborted } from '#src/lib/or-aborted.ts'
import { requestNews } from './request-news.ts'
import { createShownWrites } from './shown-writes.ts'
import { unsentWrites } from './unsent-writes.ts'
import { openWriteChannel, type Outcome } from './write-messages.ts'
import { thingsOfWrite } from './write-things.ts'

/** One call of a command, as it was asked for. */
export type Command = {
  readonly name: string
  readonly input: unknown
  readonly replaces?: object | null
  readonly requestId: string
  readonly startedAt: number
  readonly maxMs?: number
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

/** Writes that outlast reloads and lost connections. All windows store theirs in one place, and one of them sends. */
export function createOfflineWrites(
  contract: Contract,
  rows: readonly Rows[],
  { persistence, offline, onUnsent }: RecordsOptions,
  { call, takeAnswer }: Commands,
): OfflineWrites {
  const module = contract.name
  const log = logFailure(module)
  const store = persistence ?? createLiveRecordsStore({ dbName: `offline-transactions:${module}` })
  const given = typeof offline === 'object' ? offline : {}
  const storage = given.storage ?? store.offlineStorage(module)
  const detector = given.onlineDetector ? sharedOnlineDetector(given.onlineDetector) : createOnlineDetector()
  const clock = risingClock()
  const shown = createShownWrites(rows)
  const unsent = unsentWrites(storage)
  /** Callers that wait for another window's answer, by request id. */
  const waiting = new Map<string, (outcome: Outcome) => void>()
  const sending = new Map<Write, AbortController>()

  const isFinal = (error: unknown, write: Write) =>
    isFinalError(error, contract.commands[commandOf(module, write).name]?.errors ?? {})

  /** Sends a write for whichever window made it, and waits in place where the backend says for how long. */
  const run = async (write: Write, lost: AbortSignal) => {
    const controller = new AbortController()
    const signal = AbortSignal.any([lost, controller.signal])
    sending.set(write, controller)
    try {
      for (let waits = 0; ; waits++) {
        try {
          const value = await call(commandOf(module, write), signal)
          tell({ type: 'settled', requestId: write.idempotencyKey, ok: true, value })
          return value
        } catch (error) {
          const wait = waits < MAX_RATE_LIMIT_WAITS ? rateLimitWait(error) : undefined
          if (wait === undefined) throw error
          await waitForRetry(wait, signal)
        }
      }
    } finally {
      sending.delete(write)
    }
  }

  const retry = (error: unknown, write: Write) =>
    isFinal(error, write) ? undefined : afterFault(write, error, Date.now())

  const onDrop = async (error: unknown, write: Write, isLeft: boolean) => {
    const { message } = asError(error)
    // Others are marks, such as what one has read.
    const isEdit = commandOf(module, write).replaces !== undefined || write.mutations.length > 0
    if (!isFinal(error, write)) {
      await unsent.keep(write).catch(log)
      tellUnsent(write)
    } else if (isLeft && isEdit && !waiting.has(write.idempotencyKey)) tellUnsent(write, error)
    tell({ type: 'settled', requestId: write.idempotencyKey, ok: false, message, code: errorCode(error) })
  }

  /** The screen that made the write may be gone, so a notice lets the user decide. */
  const tellUnsent = (write: Write, refusal?: unknown) => {
    const { name, input, requestId } = commandOf(module, write)
    const forget = () => void unsent.forget(write).catch(log)
    const retry = async () => {
      const { queue } = await opening
      const fresh = { ...write, createdAt: new Date(clock()).toISOString(), retryCount: 0, failingSince: undefined }
      const answer = await queue.add(fresh, isStored => isStored && forget())
      forget()
      return answer
    }
    onUnsent?.({ name: `${module}.${name}`, input, requestId, refusal, retry, discard: forget })
  }
  const tellAllUnsent = async () => {
    for (const write of await unsent.read()) tellUnsent(write)
  }

  /** Every window shows what is stored, and writes nothing that would seem older. */
  const showStored = async () => {
    for (const write of await readWrites(storage)) {
      clock(Date.parse(write.createdAt)) // it may be ahead, if the computer's clock was set back since
      shown.show(write)
    }
  }

  const elect = async () => {
    if (given.leaderElection) return sharedLeaderElection(given.leaderElection)
    const isShared = await store.isShared()
    return isShared ? createLeaderElection(`offline-executor-leader:${module}`) : soleLeaderElection()
  }
  const open = async () => {
    const election = await elect()
    const queue = executor({ storage, election, detector, run, retry, onDrop, thingsOf: thingsOfWrite })
    const leads = (isLeader: boolean) => void (isLeader && tellAllUnsent().catch(log))
    election.onLeadershipChange(leads)
    void queue.started.then(() => leads(queue.leads()))
    await showStored().catch(log)
    return { election, queue }
  }
  const opening = open()
  const load = async () => (await opening).queue.load()

  const channel = openWriteChannel(module, message => {
    if (message.type === 'wakeup') {
      void showStored().catch(log)
      void load()
      return
    }
    const waiter = waiting.get(message.requestId)
    const write = shown.find(message.requestId)
    // The answer's rows come first: the other way round the old values would flash up.
    if (write && !waiter && message.ok) takeAnswer(commandOf(module, write).name, message.value)
    settle(message)
  })
  const settle = (outcome: Outcome) => {
    shown.end(outcome.requestId)
    if (!outcome.ok) requestNews.tell(outcome.requestId, 'refused')
    waiting.get(outcome.requestId)?.(outcome)
  }
  const tell = (outcome: Outcome) => {
    settle(outcome)
    channel.post(outcome)
  }
  const wake = () => channel.post({ type: 'wakeup' })
  const tellStored = (command: Command) => requestNews.tell(command.requestId, 'stored')

  /** Gives a write to the window that leads. Nothing when that window wouldn't find it. */
  const handOver = async (command: Command, write: Write, signal: AbortSignal) => {
    const outcome = new Promise<Outcome>(resolve => waiting.set(command.requestId, resolve))
    try {
      if (!(await storeWrite(storage, write))) return undefined
      if (signal.aborted) await storage.delete(writeKey(write.id))
      signal.throwIfAborted()
      tellStored(command)
      wake()
      void load() // this window may lead by now
      return await orAborted(outcome, signal)
    } finally {
      waiting.delete(command.requestId)
    }
  }

  return {
    async send(command, steps, signal) {
      shown.end(command.requestId) // the command shows it
      const { queue } = await opening
      await queue.started
      const write = writeOf(module, command, steps, clock())
      const outcome = queue.leads() ? undefined : await handOver(command, write, signal)
      signal.throwIfAborted()
      if (!outcome) {
        return queue.add(write, isStored => {
          if (isStored) tellStored(command)
          wake()
        })
      }
      if (!outcome.ok) throw Object.assign(new Error(outcome.message), { code: outcome.code })
      takeAnswer(command.name, outcome.value)
      return outcome.value
    },
    clear(time) {
      const reason = new SessionEndedError()
      const isOver = (write: Write) => Date.parse(write.createdAt) <= time
      for (const [write, controller] of sending) if (isOver(write)) controller.abort(reason)
      for (const requestId of shown.endAll(isOver)) requestNews.tell(requestId, 'refused')
      void opening.then(({ queue }) => queue.reject(isOver, reason))
    },
    dispose() {
      for (const controller of sending.values()) controller.abort(new Error('Disposed'))
      shown.endAll()
      channel.close()
      detector.dispose()
      void opening.then(({ queue, election }) => {
        queue.dispose()
        if (given.leaderElection) given.leaderElection.releaseLeadership()
        else election.dispose?.()
      })
      if (!persistence) store.close()
    },
  }
}

const writeOf = (
  module: string,
  { name, input, replaces, requestId }: Command,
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
  metadata: { input, replaces },
  version: 1,
})

const commandOf = (module: string, { mutationFnName, metadata, idempotencyKey, createdAt }: Write): Command => {
  const { input, replaces } = isRecord(metadata) ? metadata : {}
  return {
    name: mutationFnName.slice(module.length + 1),
    input,
    replaces: isRecord(replaces) || replaces === null ? replaces : undefined,
    requestId: idempotencyKey,
    startedAt: Date.parse(createdAt),
  }
}
