import type { Contract } from '#core/contract.ts'
import type { RecordBinding, Row } from '#core/records-spec.ts'
import { createListeners, type Listeners, type Stop } from '#src/lib/listeners.ts'
import { checkedCall } from '../checked-call.ts'
import { itemIsEvent, topicsFor } from '../event-topics.ts'
import { errorCode, logFailure } from '../record-errors.ts'
import { warnOfRefusal, type RecordsOptions } from '../records-options.ts'
import type { Rows } from '../rows/rows.ts'
import { topicMultiplexer } from '../topic-multiplexer.ts'
import { changeOfEvent, changeQueue } from './event-changes.ts'
import { followRead } from './followed-read.ts'
import { createGivenRows } from './given-rows.ts'
import { keptKeys } from './kept-keys.ts'
import { mergeRows, type MergedRows } from './merged-rows.ts'
import type { Read } from './read-matching.ts'
import type { RowReader } from './read-rows.ts'

type ActiveRead = {
  /** The queries that need it. */
  readonly queries: Listeners
  readonly stop: Stop
  /** Nothing until the first answer or failure. */
  outcome?: { readonly error?: unknown }
}

export type CollectionSync = Pick<MergedRows, 'remove'> & {
  readonly upsert: (rows: readonly Row[]) => void
  /** Keeps the answers of the reads current until it is stopped. Reports when all are there, and why one isn't. */
  readonly follow: (reads: readonly Read[], report: (error?: unknown) => void) => Stop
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
  const log = logFailure(name)
  const watch = topicMultiplexer(options.transport)
  const merged = mergeRows(rows, binding, persistence)
  const given = createGivenRows(binding, keptKeys(name, persistence))
  const stopClears = persistence?.subscribeClear(given.clear)
  const active = new Map<Read, ActiveRead>()

  const upsert = (list: readonly Row[]) => {
    merged.upsert(list)
    given.came(list, active.keys())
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
      const answer = await checkedCall(client, contract, command, input)
      return readRows(answer, contract.json.commands[command]?.output)
    } catch (error) {
      if (errorCode(error) === 'NOT_FOUND') return undefined
      throw error
    }
  }

  const run = async (read: Read) => {
    await Promise.all([merged.ready, given.load(read)])
    if (!active.has(read)) return
    const asked = merged.ask()
    const generation = persistence?.clearGeneration()
    const answer = await ask(read)
    // What was asked for before a sign-out belongs to somebody else now.
    if (persistence?.clearGeneration() !== generation) return
    merged.upsert(answer ?? [], asked)
    merged.removeMissing(given.answered(read, answer, asked, active.keys()), asked)
    settle(read)
  }

  const settle = (read: Read, error?: unknown) => {
    const state = active.get(read)
    if (!state) return
    state.outcome = { error }
    state.queries.tell()
  }

  const start = (read: Read): ActiveRead => {
    const followed = followRead({
      topics: topicsFor(contract, [...binding.upserts, ...(binding.removes ?? [])], read.input),
      watch,
      receive: (event, item) => void receive(event, item),
      run: () => run(read),
      retryRefused,
      onRefused: (topic, error) => onRefused({ name, topic, error }),
      log,
    })
    const state = { queries: createListeners(), stop: followed.stop }
    active.set(read, state)
    followed.first.then(
      () => settle(read),
      // The rows of the last run will do until the backend answers again.
      (error: unknown) => settle(read, persistence && isTransient(error) ? undefined : error),
    )
    return state
  }
