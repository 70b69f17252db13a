import { randomId } from '#core/random-id.ts'
import { waitForRetry } from '#live/retry.ts'
import { createKeyed, KEPT_MS, type Keyed, type KeptKeys } from '#src/lib/kept-keys.ts'
import { safely, type Stop } from '#src/lib/listeners.ts'
import type { KeyValueStorage, LiveRecordsStore } from '#src/store/live-records-store.ts'
import { itemList, type Failure } from './item-list.ts'
import { memoryStorage } from './key-value-storage.ts'
import {
  createLeaderElection,
  sharedLeaderElection,
  soleLeaderElection,
  type LeaderElection,
} from './leader-election.ts'
import { createOnlineDetector, sharedOnlineDetector, type OnlineDetector } from './online-detector.ts'
import { itemOf, type OutboxItem } from './outbox-item.ts'
import { listen, type OutboxChannel, type OutboxMessage } from './outbox-messages.ts'
import { risingClock } from './rising-clock.ts'
import { scopeQueues } from './scope-queues.ts'
import { sendItem, type SendRules } from './send-item.ts'
import { deleteFailed, readItems, saveFailed } from './stored-items.ts'
import type { Write } from './stored-writes.ts'

export type OutboxOptions = SendRules & {
  /** Windows with the same namespace share one outbox. */
  readonly namespace?: string
  readonly persistence?: LiveRecordsStore
  readonly storage?: KeyValueStorage
  readonly leaderElection?: LeaderElection
  readonly onlineDetector?: OnlineDetector
  readonly broadcast?: OutboxChannel
  readonly newKey?: () => string
  /** Keeps the send keys of `keyed`, which are otherwise forgotten with the page and when the outbox is cleared. */
  readonly keptKeys?: KeptKeys
  readonly userId?: () => string | undefined
  /** Told in the window in which the item failed. */
  readonly onFailed?: (item: OutboxItem) => void
  /** Told in every window. */
  readonly onSettled?: (sent: { readonly scope: string; readonly key: string; readonly posted: unknown }) => void
}

export type AddOptions = Partial<Pick<OutboxItem, 'key' | 'sendKey' | 'userId'>> & { readonly now?: number }

/** Keeps what must reach the backend, over reloads and for all windows, and sends the items of a scope in order. */
export interface Outbox {
  subscribe(listener: () => void): Stop
  /** Rises with every change of the list. */
  version(): number
  /** The items of earlier pages are listed. */
  ready(): Promise<void>
  items(): readonly OutboxItem[]
  add(scope: string, payload: OutboxItem['payload'], options?: AddOptions): string
  /** Sends a failed item again, after the others of its scope. */
  retry(key: string, at?: number): void
  /** Gives a failed item up, in every window. */
  discard(key: string): void
  /** Takes items off the list without a word to the listeners, so it may be called while drawing. */
  removeItems(keys: readonly string[]): void
  /** Runs a send of the caller's own with a send key that stays the same until one succeeds. */
  readonly keyed: Keyed
  /** Empties the outbox in every window. */
  clear(): Promise<void>
  /** Ends it in this window; what is stored stays for the others and for the next page. */
  dispose(): void
}

export function createOutbox(options: OutboxOptions): Outbox {
  const { namespace = 'offline-outbox', persistence, newKey = randomId } = options
  const storage = options.storage ?? persistence?.offlineStorage(namespace) ?? memoryStorage()
  const election = options.leaderElection ?? createLeaderElection(`${namespace}-leader`)
  const detector = options.onlineDetector ?? createOnlineDetector()
  const channel: OutboxChannel & { close?: () => void } = options.broadcast ?? new BroadcastChannel(namespace)

  const clock = risingClock()
  const list = itemList()
  const ended = new AbortController()
  const tab = randomId().slice(0, 8)
  let order = 0
  let clears = 0
  let clearedAt = 0
  let keyed = createKeyed(newKey, options.keptKeys, KEPT_MS)
  let followed = sharedLeaderElection(election)

  const post = (message: OutboxMessage, sentAt = clock()) => channel.postMessage({ ...message, sentAt })
  const isOff = (item: OutboxItem) => ended.signal.aborted || list.isOver(item)

  const send = async (write: Write, signal: AbortSignal) => {
    const item = itemOf(write)
    if (!item) return
    // A page that closed right after an attempt left the write behind. New windows list it as pending.
    const listed = list.find(item)
    if (list.isOver(item)) return tellSent(item, listed?.posted)
    const hasFailed = listed?.state === 'failed' && listed.at === item.at
    if (hasFailed || (listed && listed.at > item.at)) return // the next try has a write of its own
    list.addHeard(item, clock())
    const pause = async (ms: number) => {
      await waitForRetry(ms, ended.signal)
      return !isOff(item)
    }
    const sent = await sendItem(item, options, { isOnline: () => detector.isOnline(), pause, signal })
    if (isOff(item)) return
    if ('failure' in sent) return fail(item, sent.failure)
    const { scope, key } = item
    const { posted } = sent
    const at = clock()
    list.sent(item, posted, at)
    tellSent(item, posted, at)
    safely(() => options.onSettled?.({ scope, key, posted }))
  }

  const tellSent = ({ scope, key, sendKey }: OutboxItem, posted: unknown, at?: number) =>
    post({ type: 'done', scope, key, sendKey, posted }, at)

  const fail = async (item: OutboxItem, failure: Failure) => {
    const failed = list.failed(item, failure)
    if (!failed) return
    safely(() => options.onFailed?.(failed))
    // Stored first: should this page close now, whoever has heard of it drops the write.
    await saveFailed(storage, failed).catch(report)
    const { scope, key, sendKey, problem, lost } = failed
    post({ type: 'failed', scope, key, sendKey, problem, lost })
  }

  const queues = scopeQueues({
    storage,
    election: () => followed,
    detector: sharedOnlineDetector(detector),
    run: send,
    clock,
    isOver: list.isOver,
    wake: scope => post({ type: 'wakeup', scope }),
  })

  const load = async (): Promise<void> => {
    const before = clears
    const { failed, retried, pending } = await readItems(storage)
    if (clears !== before) return load()
    for (const { createdAt } of pending) clock(createdAt)
    const found = [...failed, ...pending.map(({ item }) => item)]
    order = Math.max(order, ...found.map(item => item.order ?? 0))
    list.addFound(found)
    for (const { item } of pending) void queues.load(item.scope)
    for (const { key } of retried) void deleteFailed(storage, key).catch(report)
  }

  const open = async () => {
    const isShared = options.storage ?? (await persistence?.isShared())
    // The leading window sends for all, so a window that can't read the shared storage must not ask for the lead.
    if (isShared) void election.requestLeadership()
    else followed = soleLeaderElection()
    await load().catch(report)
  }

  /** Ends the items of before a clear. Without a time, or when nothing is newer, that is all of them. */
  const forget = (clearTime = Infinity) => {
    const until = list.items().some(({ at }) => at > clearTime) ? clearTime : Infinity
    clears++
    if (until === Infinity) keyed = createKeyed(newKey, options.keptKeys, KEPT_MS)
    list.clear(until, clock())
    queues.reject(({ createdAt }) => Date.parse(createdAt) <= until, new Error('Session cleared'))
  }

  const receive = (message: OutboxMessage, sentAt: number) => {
    clock(sentAt)
    if (message.type === 'clear') {
      clearedAt = Math.max(clearedAt, sentAt)
      return forget()
    }
    // Stored items have to be listed before a message can change them.
    void ready.then(() => take(message, sentAt))
  }

  const take = (message: Exclude<OutboxMessage, { type: 'clear' }>, sentAt: number) => {
    if (message.type === 'wakeup') return void queues.load(message.scope)
    if (sentAt <= Math.max(clearedAt, persistence?.lastClearAt() ?? 0)) return
    if (message.type === 'upsert') list.addHeard(message.item, sentAt)
    else if (message.type === 'failed' && !list.find(message)) void load().catch(report)
    else if (message.type === 'failed') list.failed(message, message)
    else if (message.type === 'discard') list.discard(message.key, sentAt)
    else if (!list.isOver(message)) {
      const { scope, key, posted } = message
      list.sent(message, posted, sentAt)
      safely(() => options.onSettled?.({ scope, key, posted }))
    }
  }

  const stopListening = [
    listen(channel, receive),
    election.onLeadershipChange(leads => leads && void load().catch(report)),
    persistence?.subscribeClear(forget),
  ]
  const ready = open()
  /** Items are stored one after another, in the order of their adding. */
  let storing = ready

  const enqueue = (item: OutboxItem, isRetry: boolean) => {
    list.add(item)
    const at = clock()
    const store = async () => {
      if (!(await queues.store(item, isRetry))) return
      // Told only now: should this page close before, nobody would ever send what the other windows list.
      if (list.find(item)?.state === 'sending') post({ type: 'upsert', item }, at)
    }
    storing = storing.then(store).catch(report)
  }
  const findFailed = (key: string) => list.items().find(item => item.key === key && item.state === 'failed')

  return {
    subscribe: list.subscribe,
    version: list.version,
    items: list.items,
    ready: () => ready,

    add(scope, payload, { now = Date.now(), key, sendKey = newKey(), userId = options.userId?.() } = {}) {
      order++
      const own = key ?? `out:${now}:${tab}:${order}`
      const copy = structuredClone(payload)
      enqueue({ key: own, sendKey, order, scope, payload: copy, at: now, userId, state: 'sending' }, false)
      return own
    },

    retry(key, at = Date.now()) {
      const item = findFailed(key)
      if (item) enqueue({ ...item, at, state: 'sending', problem: undefined, lost: undefined }, true)
    },

    discard(key) {
      const item = findFailed(key)
      if (!item) return
      const at = clock()
      list.discard(key, at)
      post({ type: 'discard', scope: item.scope, key }, at)
      void deleteFailed(storage, key).catch(report)
    },

    removeItems(keys) {
      if (keys.length === 0) return
      list.remove(new Set(keys))
      for (const key of keys) void deleteFailed(storage, key).catch(report)
    },

    keyed: (...deed) => keyed(...deed),

    async clear() {
      clearedAt = clock()
      forget()
      try {
        await storage.clear()
      } finally {
        post({ type: 'clear' }, clearedAt)
      }
    },

    dispose() {
      if (ended.signal.aborted) return
      ended.abort()
      queues.dispose()
      for (const stop of stopListening) stop?.()
      if (options.leaderElection) options.leaderElection.releaseLeadership()
      else election.dispose?.()
      if (!options.onlineDetector) detector.dispose()
      // The last items are still stored, and told to the window that leads next.
      if (!options.broadcast) void storing.then(() => channel.close?.())
    },
  }
}

const report = (error: unknown) => console.error('live: the outbox can’t be read or stored', error)
