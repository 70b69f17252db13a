import type { OutboxItem } from '#src/outbox/outbox-item.ts'
import type { ChatNativeMessage } from '../messages/chat-message.ts'

export type ListedMessage = Pick<ChatNativeMessage, 'id' | 'author_id' | 'text' | 'created_at' | 'clientKey'>

/** Which message each item of the queue has become: item keys by message id. */
export type Pairs = ReadonlyMap<string, string>

type Pairing = {
  readonly pairs: Pairs
  /** Items that have arrived. */
  readonly settled: ReadonlySet<string>
}

/** Finds the stored message of each queued item, so that none shows twice. `before` holds the pairs known by now. */
export function pairSends(
  items: readonly OutboxItem[],
  messages: readonly ListedMessage[],
  before: Pairs,
  userId: string | undefined,
): Pairing {
  if (items.length === 0) return { pairs: before, settled: new Set() }
  const pairs = new Map(before)
  const settled = new Set<string>()
  const shown = new Set(messages.map(({ id }) => id))
  const posted = new Set(items.map(item => item.posted))
  const unpair = (key: string) => {
    for (const [id, paired] of pairs) if (paired === key) pairs.delete(id)
  }

  for (const item of items) {
    const { key, state, lost } = item
    if (typeof item.posted === 'string') {
      if (!shown.has(item.posted)) continue
      unpair(key)
      pairs.set(item.posted, key)
      settled.add(key)
      continue
    }
    // The message that looked like it was somebody else's doing, such as another device's.
    if (state === 'failed' && !lost) unpair(key)
    else if (!isPaired(pairs, key, shown)) {
      const found = messages.find(message => !posted.has(message.id) && !pairs.has(message.id) && isOf(item, message))
      if (found) pairs.set(found.id, key)
    }
    if (state === 'failed' && lost && isPaired(pairs, key, shown)) settled.add(key)
  }
  return { pairs, settled }

  function isOf({ sendKey, payload }: OutboxItem, { clientKey, author_id, created_at, text }: ListedMessage) {
    if (clientKey !== undefined) return clientKey === sendKey
    // A backend that keeps the key to itself leaves only the text to go by.
    return author_id === userId && created_at > Number(payload.after ?? 0) && text === payload.text
  }
}

function isPaired(pairs: Pairs, key: string, shown: ReadonlySet<string>) {
  for (const [id, paired] of pairs) if (paired === key && shown.has(id)) return true
  return false
}
