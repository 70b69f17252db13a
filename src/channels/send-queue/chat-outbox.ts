import { z } from '#core/zod.ts'
import { hasReturned, onTextReturned } from '#src/host/drafts/sent-texts.ts'
import { dropText } from '#src/host/drafts/text-records.ts'
import { keptValues } from '#src/host/kept-values.ts'
import { createOutbox, type Outbox, type OutboxOptions } from '#src/outbox/outbox.ts'
import type { OutboxItem } from '#src/outbox/outbox-item.ts'
import { KEPT_MS, keptKey, type KeptKeys, keyOfSame } from '#src/lib/kept-keys.ts'
import { createListeners } from '#src/lib/listeners.ts'
import { storedUnder } from '#src/lib/stored-text.ts'
import { type ListedMessage, type Pairs, pairSends } from './pair-sends.ts'

/** The conversation as a notice names it, and what shows it. */
export type SendWhere = { readonly label: string; readonly show: () => void }

type QueuedText = {
  readonly text: string
  readonly replyTo?: string
  /** The time of the newest message that was shown, in milliseconds. */
  readonly after: number
  readonly where?: SendWhere
  readonly placeId?: string
  readonly infrastructureScreen?: unknown
}

/** A queued message that isn't among the stored ones yet. */
export type PendingSend = Pick<OutboxItem, 'key' | 'at' | 'state' | 'problem'> & {
  readonly channelId: string
  readonly placeId?: string
  readonly text: string
  readonly replyTo?: string
  readonly infrastructureScreen?: unknown
}

type ChatOutboxOptions = Omit<OutboxOptions, 'namespace' | 'onFailed'> & {
  /** The place of a conversation that was queued without one. */
  readonly placeOf?: (channelId: string) => string | undefined
  readonly onFailed?: (item: OutboxItem, where: SendWhere | undefined) => void
}

const UNANSWERED = 'unanswered:'
const lasting = keptValues(UNANSWERED, z.object({ hash: z.number(), key: z.string(), at: z.number() }))

/**
 * The last message of each conversation that may have arrived without an answer. As its text does, this outlasts the page
 * and the session: sent again soon, it is the same message.
 */
const unanswered: KeptKeys = {
  get: lasting.get,
  set(scope, kept) {
    lasting.set(scope, kept)
    if (kept) deleteInTime(scope)
  },
}
function deleteInTime(scope: string) {
  const timeOf = () => lasting.get(scope)?.at ?? 0 // older versions have left texts without a time
  const at = timeOf()
  setTimeout(() => timeOf() === at && lasting.set(scope, undefined), Math.max(0, at + KEPT_MS - Date.now()))
}
for (const scope of storedUnder(UNANSWERED)) deleteInTime(scope)

const contentOf = ({ userId, payload: { text, replyTo } }: Pick<OutboxItem, 'userId' | 'payload'>) => [
  userId,
  text,
  replyTo,
]

/** The texts that people have written and that aren't stored yet. The scope is the conversation's bare id. */
export function createChatOutbox({ placeOf, onFailed, ...options }: ChatOutboxOptions) {
  const wheres = new Map<string, SendWhere>()
  const removals = createListeners()
  /** By message id, as it was drawn last. A row keeps its identity by it when its message is stored. */
  let taken: Pairs = new Map()

  const forgetAll = () => {
    wheres.clear()
    taken = new Map()
  }
  const stopHearingClears = options.persistence?.subscribeClear(forgetAll)
  const outbox: Outbox = createOutbox({
    ...options,
    namespace: 'chat',
    keptKeys: unanswered,
    onFailed: item => (hasReturned(item.key) ? outbox.discard(item.key) : onFailed?.(item, whereOf(item))),
  })
  const stopHearingReturns = onTextReturned(key => {
    const item = outbox.items().find(listed => listed.key === key)
    if (item) unanswered.set(item.scope, keptKey(contentOf(item), item.sendKey))
    outbox.discard(key)
  })
  const whereOf = ({ key, payload }: OutboxItem): SendWhere | undefined => {
    const label = textIn(payload.whereLabel)
    return wheres.get(key) ?? (label === undefined ? undefined : { label, show() {} })
  }
  const pair = (scope: string, messages: readonly ListedMessage[], userId: string | undefined) => {
    const items = outbox.items().filter(item => item.scope === scope && isOf(item, userId))
    return { items, ...pairSends(items, messages, taken, userId) }
  }

  return {
    ...outbox,
    subscribe: (listener: () => void) => {
      const stops = [outbox.subscribe(listener), removals.add(listener)]
      return () => stops.forEach(stop => stop())
    },
    /** Takes an item that has arrived off the list. */
    forget(key: string) {
      wheres.delete(key)
      if (!outbox.items().some(item => item.key === key)) return
      outbox.removeItems([key])
      removals.tell()
    },

    add(scope: string, queued: QueuedText, now?: number): string {
      const { text, replyTo, after, where, infrastructureScreen, placeId = placeOf?.(scope) } = queued
      const payload = {
        text,
        after,
        ...(placeId !== undefined && { placeId }),
        ...(replyTo !== undefined && { replyTo }),
        ...(where && { whereLabel: where.label }),
        ...(infrastructureScreen !== undefined && { infrastructureScreen }),
      }
      const sendKey = keyOfSame(unanswered.get(scope), contentOf({ userId: options.userId?.(), payload }))
      if (sendKey !== undefined) unanswered.set(scope, undefined)
      const key = outbox.add(scope, payload, { now, sendKey })
      if (where) wheres.set(key, where)
      return key
    },

    discard: (key: string) => {
      wheres.delete(key)
      outbox.discard(key)
      dropText(key)
    },

    /** What still has to show as pending beside these messages, and which of them were queued before. */
    settle(scope: string, messages: readonly ListedMessage[], userId: string | undefined) {
      const { items, pairs } = pair(scope, messages, userId)
      const arrived = new Set(messages.flatMap(({ id }) => pairs.get(id) ?? []))
      return { going: items.filter(({ key }) => !arrived.has(key)).map(toPending), keyOf: pairs }
    },

    /** Keeps what `settle` found, once that is drawn. */
    commit(scope: string, messages: readonly ListedMessage[], userId: string | undefined) {
      const { pairs, settled } = pair(scope, messages, userId)
      taken = pairs
      for (const key of settled) {
        wheres.delete(key)
        dropText(key)
      }
      outbox.removeItems([...settled])
    },

    async clear() {
      forgetAll()
      await outbox.clear()
    },

    dispose() {
      stopHearingClears?.()
      stopHearingReturns()
      forgetAll()
      outbox.dispose()
    },
  }
}

const isOf = (item: OutboxItem, userId: string | undefined) => !item.userId || !userId || item.userId === userId

function toPending({ key, scope, payload, at, state, problem }: OutboxItem): PendingSend {
  const { infrastructureScreen } = payload
  return {
    key,
    channelId: scope,
    placeId: textIn(payload.placeId),
    text: textIn(payload.text) ?? '',
    replyTo: textIn(payload.replyTo),
    at,
    state,
    problem,
    ...(infrastructureScreen !== undefined && { infrastructureScreen }),
  }
}

export const textIn = (value: unknown): string | undefined => (typeof value === 'string' ? value : undefined)
