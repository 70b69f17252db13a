import type { Contract } from '#core/contract.ts'
import type { RecordBinding, Row } from '#core/records-spec.ts'
import { createListeners, type Listeners, type Stop } from '#src/lib/listeners.ts'
import { checkedCall } from '../checked-call.ts'
import { itemIsEvent, topicsFor } from '../event-topics.ts'
import { errorCode, logFailure } from '../record-errors.ts'
import { warnOfRefusal, type RecordsOptions } from '../records-options.ts'
import type { Rows } from '../rows/rows.ts'
import { topicMultiplexer } from '../topic-multiplexer.ts'
import { wholeAnswer } from '../whole-answer.ts'
import { changeOfEvent, changeQueue } from './event-changes.ts'
import { followRead } from './followed-read.ts'
import { createGivenRows } from './given-rows.ts'
import { mergeRows, type MergedRows } from './merged-rows.ts'
import type { Read } from './read-matching.ts'
import type { RowReader } from './read-rows.ts'
import { sharedTopics } from './shared-topics.ts'

type ActiveRead = {
  readonly read: Read
  /** The queries that need it. */
  readonly queries: Listeners
  readonly stop: Stop
  /** Nothing before the first answer or failure. */
  outcome?: { readonly error?: unknown; readonly isCovered?: boolean }
}

export type CollectionSync = Pick<MergedRows, 'remove'> & {
  readonly upsert: (list: readonly Row[]) => void
  /** Keeps the answers of the reads current. Reports whenever all of them are there, or why one is missing. */
  readonly follow: (reads: readonly Read[], report: (error?: unknown, isCovered?: boolean) => void) => Stop
  readonly isIdle: () => boolean
  readonly stop: Stop
}

/** Fills the rows of a record by its read commands, and keeps them current by its events. */
export function syncCollection(
  rows: Rows,
  contract: Contract,
  binding: RecordBinding,
  readRows: RowReader,
  options: RecordsOptions,
): CollectionSync {
  const { client, persistence, retryRefused, onRefused = warnOfRefusal } = options
  const { id: name } = rows
  const record = name.slice(contract.name.length + 1)
  const log = logFailure(name)
  const watch = topicMultiplexer(options.transport)
  const merged = mergeRows(rows, binding, contract.data[record], persistence)
  const given = createGivenRows(name, binding, persistence)
  const stopClears = persistence?.subscribeClear(given.clear)
  const active = new Map<string, ActiveRead>()
  const activeReads = () => Array.from(active.values(), ({ read }) => read)

  const upsert = (list: readonly Row[]) => {
    merged.upsert(list)
    given.came(list, activeReads())
  }
  const queueChange = changeQueue({ upsert, remove: merged.remove })

  const receive = async (event: string, item: unknown) => {
    if (!itemIsEvent(item, event)) return
    await merged.ready
    try {
      queueChange(changeOfEvent(contract, binding, readRows, event, item))
    } catch (error) {
      log(error)
    }
  }

  /** Nothing when the backend says that there is no such row. */
  const ask = async ({ command, input }: Read): Promise<Row[] | undefined> => {
    try {
      const call = (part: unknown) => checkedCall(client, contract, command, part)
      const answer = await wholeAnswer(call, input, binding.pages?.[command])
      return readRows(answer, contract.json.commands[command]?.output)
    } catch (error) {
      if (errorCode(error) === 'NOT_FOUND') return undefined
      throw error
    }
  }

  const run = async (read: Read) => {
    await Promise.all([merged.ready, given.load(read)])
    if (!active.has(read.id)) return
    const asked = merged.ask()
    const generation = persistence?.clearGeneration()
    const answer = await ask(read)
    // An answer from before a sign-out belongs to another account.
    if (persistence?.clearGeneration() === generation) {
      merged.upsert(answer ?? [], asked)
      merged.removeMissing(given.answered(read, answer, asked, activeReads()), asked)
    }
    settle(read)
  }

  const settle = ({ id }: Read, error?: unknown, isCovered = false) => {
    const state = active.get(id)
    if (!state) return
    state.outcome = { error, isCovered }
    state.queries.tell()
  }

  const start = (read: Read): ActiveRead => {
    const { retryLater, stop } = followRead({
      topics: sharedTopics(topicsFor(contract, [...binding.upserts, ...(binding.removes ?? [])], read.known)),
      watch,
      receive: (event, item) => void receive(event, item),
      run: () => run(read),
      retryRefused,
      onRefused: (topic, error) => onRefused({ name, topic, error }),
      log,
    })
    const state = { read, queries: createListeners(), stop }
    active.set(read.id, state)
    run(read).catch((error: unknown) => {
      const isRetried = retryLater(error)
      if (isRetried && errorCode(error) === 'FORBIDDEN') return settle(read)
      // The rows of the last run will do until the backend answers again, where there are any.
      settle(read, error, isRetried && persistence !== undefined)
    })
    return state
  }

  return {
    upsert,
    remove: merged.remove,
    follow(reads, report) {
      const needed = reads.map(read => active.get(read.id) ?? start(read))
      const tell = () => {
        const outcomes = needed.map(({ outcome }) => outcome)
        const failed = outcomes.filter(outcome => outcome?.error !== undefined)
        if (failed.length === 0 && outcomes.some(outcome => outcome === undefined)) return
        report(
          failed[0]?.error,
          failed.every(outcome => outcome?.isCovered),
        )
      }
      const stops = needed.map(({ queries }) => queries.add(tell))
      tell()
      return () => {
        for (const stop of stops) stop()
        for (const { read, queries, stop } of needed) {
          if (queries.count() > 0 || active.get(read.id)?.queries !== queries) continue
          active.delete(read.id)
          stop()
        }
      }
    },
    isIdle: () => active.size === 0,
    stop() {
      for (const { stop } of active.values()) stop()
      active.clear()
      stopClears?.()
      merged.stop()
    },
  }
}
