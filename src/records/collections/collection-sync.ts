import type { Contract } from '#core/contract.ts'
import type { RecordBinding, Row } from '#core/records-spec.ts'
import type { Stop } from '#src/lib/listeners.ts'
import { checkedCall } from '../checked-call.ts'
import { itemIsEvent, topicsFor } from '../event-topics.ts'
import { errorCode, isTransient, logFailure } from '../record-errors.ts'
import { warnOfRefusal, type RecordsOptions } from '../records-options.ts'
import type { Rows } from '../rows/rows.ts'
import { topicMultiplexer } from '../topic-multiplexer.ts'
import { changeOfEvent, changeQueue } from './event-changes.ts'
import { followRead, type FollowedRead } from './followed-read.ts'
import { mergeRows, type MergedRows } from './merged-rows.ts'
import type { Read } from './read-matching.ts'
import type { RowReader } from './read-rows.ts'

type ActiveRead = {
  /** How many queries need it. */
  queries: number
  /** What a query that needs it waits for. */
  loaded: Promise<void>
  readonly followed: FollowedRead
}
/** What a read last answered, also after it was let go. */
type LastAnswer = { readonly asked: number; readonly keys: ReadonlySet<string> }

export type CollectionSync = Pick<MergedRows, 'upsert' | 'remove'> & {
  readonly load: (read: Read) => Promise<void>
  readonly unload: (read: Read) => void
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
  const queueChange = changeQueue(merged)
  const active = new Map<string, ActiveRead>()
  const lastAnswers = new Map<string, LastAnswer>()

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
    await merged.ready
    const state = active.get(read.id)
    if (!state) return
    const asked = merged.ask()
    const generation = persistence?.clearGeneration()
    const answer = await ask(read)
    // What was asked for before a sign-out belongs to somebody else now.
    if (persistence?.clearGeneration() !== generation) return
    state.loaded = Promise.resolve()
    merged.upsert(answer ?? [], asked)
    removeMissing(read, answer, asked)
  }

  const removeMissing = (read: Read, answer: readonly Row[] | undefined, asked: number) => {
    const last = lastAnswers.get(read.id)
    // An answer that was overtaken by a later one can't tell which rows are gone.
    if (last && asked < last.asked) return
    lastAnswers.set(read.id, { asked, keys: new Set(answer?.map(row => String(row[binding.key]))) })
    const before = [...(last?.keys ?? [])]
    const fields = Object.entries(binding.reads[read.command] ?? {})
    const keyInput = fields.find(([, field]) => field === binding.key)?.[0]
    if (!answer && keyInput !== undefined) before.push(String(read.input[keyInput]))
    const held = [...active.keys(), read.id].map(id => lastAnswers.get(id)?.keys)
    const missing = before.filter(key => !held.some(keys => keys?.has(key)))
    merged.removeMissing(missing, asked)
  }

  const firstRun = async (read: Read, followed: FollowedRead) => {
    try {
      await run(read)
    } catch (error) {
      if (errorCode(error) === 'FORBIDDEN' && followed.retryLater()) return
      // The rows of the last run will do until the backend answers again.
      if (persistence && isTransient(error)) return
      throw error
    }
  }

  return {
    upsert: merged.upsert,
    remove: merged.remove,
    load(read) {
      const known = active.get(read.id)
      if (known) {
        known.queries++
        return known.loaded
      }
      const followed = followRead({
        topics: topicsFor(contract, [...binding.upserts, ...(binding.removes ?? [])], read.input),
        watch,
        receive: (event, item) => void receive(event, item),
        run: () => run(read),
        retryRefused,
        onRefused: (topic, error) => onRefused({ name, topic, error }),
        log,
      })
      const loaded = firstRun(read, followed)
      active.set(read.id, { queries: 1, loaded, followed })
      return loaded
    },
    unload({ id }) {
      const read = active.get(id)
      if (!read || --read.queries > 0) return
      active.delete(id)
      read.followed.stop()
    },
    isIdle: () => active.size === 0,
    stop() {
      for (const { followed } of active.values()) followed.stop()
      active.clear()
      merged.stop()
    },
  }
}
