import type { Contract } from '#core/contract.ts'
import { isRecord } from '#core/json-schema.ts'
import type { ViewBinding } from '#core/records-spec.ts'
import { viewId } from '#core/stable-json.ts'
import type { Listeners, Stop } from '#src/lib/listeners.ts'
import type { LiveRecordsStore, ViewChange, ViewOptions, ViewRow } from '#src/store/live-records-store.ts'
import { isReadable } from './check-shape.ts'
import { checkedCall } from './checked-call.ts'
import { itemIsEvent, rowTopics, viewTopics } from './event-topics.ts'
import { createFollowers } from './followers.ts'
import { asError, errorStatus, logFailure } from './record-errors.ts'
import { readsInTurn } from './reads-in-turn.ts'
import type { RecordsOptions } from './records-options.ts'
import { repeatedRead } from './repeated-read.ts'
import { followRowNews } from './row-news.ts'
import { sameJson } from './same-json.ts'
import { topicMultiplexer } from './topic-multiplexer.ts'
import { wholeAnswer } from './whole-answer.ts'

/** An error keeps the data that was shown before. */
export type ViewState<Data = unknown> = {
  readonly status: 'loading' | 'ready' | 'error'
  readonly data?: Data
  readonly error?: Error
}

/** The whole answer of a read command for one input. */
export interface View<Data = unknown> {
  readonly subscribe: (listener: () => void) => Stop
  /** The same object until something changed. */
  readonly getSnapshot: () => ViewState<Data>
  /** Reads now, and finishes with the read. A failure shows in the state. */
  readonly refresh: () => Promise<void>
  /** Reads after news: once for all that come while another read is under way. */
  readonly hearNews: () => void
  /** An answer is on its way that may tell more than the state. */
  readonly isReading: () => boolean
  /** Shows data that came another way. */
  readonly seed: (data: Data) => void
}

/** Hear of every command that succeeded. */
export type CommandListeners = Listeners<[command: string]>

/** How long the first read waits for the topics, so that nothing can change unheard after it. */
const TOPICS_WAIT_MS = 1000
const REFUSALS: ReadonlySet<number | undefined> = new Set([401, 403, 404])

const loading = (): ViewState => ({ status: 'loading' })

export function createView(
  contract: Contract,
  name: string,
  binding: ViewBinding,
  input: unknown,
  options: RecordsOptions,
  commandListeners: CommandListeners,
): View {
  const { client, persistence: store, viewerId } = options
  const id = viewId(contract.name, name, input)
  const log = logFailure(`${contract.name}.${name}`)
  const watch = topicMultiplexer(options.transport)
  const given = isRecord(input) ? input : {}
  const fields = { ...given, userId: given.userId ?? viewerId }

  const readable = (row: ViewRow | undefined) =>
    row && isReadable(contract.commands[name]?.output, row.data, row.build) ? row : undefined
  const inStore = () => readable(store?.getCachedView(id))

  let cached = inStore()
  let generation = store?.clearGeneration()
  let state: ViewState = cached ? { status: 'ready', data: cached.data } : loading()
  let askedAt = 0

  const show = (next: ViewState) => {
    state = next
    if (followers.isServed()) followRows()
    followers.tell()
  }
  const showData = (data: unknown) => {
    if (state.status !== 'ready' || !sameJson(state.data, data)) show({ status: 'ready', data })
  }
  const noteStore = () => {
    cached = inStore()
    generation = store?.clearGeneration()
  }
  const save = (data: unknown, options?: ViewOptions) => {
    store?.setView(id, data, options).catch(log)
    noteStore()
  }

  const reads = readsInTurn(async () => {
    repeats.asked()
    const before = store?.clearGeneration()
    const at = (askedAt = Date.now())
    const ask = (part: unknown) => checkedCall(client, contract, name, part)
    const answer = await wholeAnswer(ask, input, binding.pages).then(
      data => ({ data }),
      (reason: unknown) => ({ error: asError(reason) }),
    )
    return isLast => {
      // An answer from before a sign-out isn't for the person who is here now.
      if (store?.clearGeneration() !== before) return
      if ('data' in answer) {
        repeats.answered()
        showData(answer.data)
        save(answer.data, { askedAt: at })
      } else if (isLast) {
        show({ ...state, status: 'error', error: answer.error })
        if (followers.isServed()) repeats.tryLater(answer.error)
      }
    }
  })
  const hearNews = () => {
    if (!followers.isServed()) return
    askedAt = Date.now()
    void reads.read()
  }
  const comeBack = (since?: number) => {
    if (followers.isServed()) void reads.readAnew(since)
  }

  const repeats = repeatedRead(hearNews)
  const rowNews = followRowNews(watch, hearNews)
  const followRows = () => rowNews.follow(rowTopics(contract, binding, state.data))

  /** Takes over what the store learnt while nobody followed the view, without telling anybody. */
  const catchUp = () => {
    const cleared = generation !== store?.clearGeneration()
    if (!cleared && cached === inStore()) return
    noteStore()
    if (cached) state = { status: 'ready', data: cached.data }
    else if (cleared || state.status === 'ready' || state.data !== undefined) state = loading()
  }

  /** After a refusal the user may have been let in again. Until that is known, the old rows stay hidden. */
  const forgetFailure = () => {
    const { status, data, error } = state
    if (status === 'error' && (data === undefined || REFUSALS.has(errorStatus(error)))) state = loading()
  }

  const hearStore = (change: ViewChange) => {
    const row = change.type === 'upsert' ? change.views.find(view => view.id === id) : undefined
    if (row && !readable(row)) return
    noteStore()
    // A later read tells more than this news, also when it fails.
    const isOld = row !== undefined && row.updatedAt < askedAt
    if (!isOld) reads.drop()
    if (!row) show(loading())
    else if (isOld && state.status === 'error') show({ ...state, data: row.data })
    else showData(row.data)
    // It held something that this person may no longer see, maybe beside much that they may.
    if (change.type === 'delete') hearNews()
  }

  const refused = (error: Error) => {
    const isOpen = state.status === 'loading' || (reads.isReading() && state.data === undefined)
    if (isOpen) return // the read itself will tell
    reads.drop()
    show({ ...state, status: 'error', error })
  }

  const start = () => {
    const before = state
    catchUp()
    forgetFailure()
    if (state !== before) followers.tell()

    const watches = viewTopics(contract, binding, fields).map(({ event, topic }) => ({
      topic,
      refused,
      handle: (item: unknown) => itemIsEvent(item, event) && hearNews(),
    }))
    const stopWatching = watch(watches, comeBack)
    const stopCommands = commandListeners.add(command => {
      if (binding.commands?.includes(command)) hearNews()
    })
    followRows()
    const stopStore = store?.subscribeView(id, hearStore)
    // The streams may be away while commands are answered.
    const tired = setTimeout(hearNews, TOPICS_WAIT_MS)
    void stopWatching.ready.then(() => {
      clearTimeout(tired)
      hearNews()
    })

    return () => {
      clearTimeout(tired)
      repeats.stop()
      reads.drop()
      stopWatching()
      rowNews.stop()
      stopCommands()
      stopStore?.()
      forgetFailure()
    }
  }

  const followers = createFollowers(start)
  if (store && !cached) void restore(store)

  async function restore(from: LiveRecordsStore) {
    const first = state
    const stored = readable((await from.getView(id).catch(log)) ?? undefined)
    if (stored && state === first && generation === store?.clearGeneration()) showData(stored.data)
  }

  return {
    subscribe: followers.subscribe,
    getSnapshot() {
      if (!followers.isServed()) catchUp()
      return state
    },
    refresh: reads.readNow,
    hearNews,
    isReading: reads.isReading,
    seed(data) {
      reads.drop()
      showData(data)
      save(data)
    },
  }
}
