import type { Store } from '../server/store.ts'
import { messagePlaces, messagesIn, messagesWith, uploadOf } from './messages.ts'
import { seenPlace } from './places.ts'
import { seesScope } from './scopes.ts'

type Upload = {
  readonly name: string
  readonly type: string
  readonly size: number
  readonly by: string
  readonly at: string
  readonly placeId?: string
}

export const uploads = (store: Store) => store.table<Upload>('uploads')

/**
 * Whether a person may load a file whose key they know. What was sent is for whoever sees a message with it now, and
 * goes with the last one; other files are for who sees the place to which they were added.
 */
export function seesUpload(store: Store, userId: string, key: string): boolean {
  const id = uploadOf(key)
  const sentIn = messagesWith(store).get(id)
  if (sentIn) return sentIn.some(messageId => seesMessage(store, userId, messageId))
  const placeId = uploads(store).get(id)?.placeId
  return !placeId || seesScope(store, userId, placeId)
}

/** What people give to those who work in a place is for who sees it. */
export function giveUpload(store: Store, { key, by, placeId }: { key: string; by: string; placeId: string }) {
  const known = uploads(store).get(key)
  if (known?.by === by && !known.placeId) uploads(store).put(key, { ...known, placeId })
}

/** Removes an image that somebody added for something that is gone, unless they also sent it. */
export function dropImage(store: Store, key: string, by: string) {
  const id = uploadOf(key)
  if (uploads(store).get(id)?.by === by && !messagesWith(store).get(id)) uploads(store).remove(id)
}

function seesMessage(store: Store, userId: string, id: string): boolean {
  const placeId = messagePlaces(store).get(id) ?? ''
  const stored = messagesIn(store, placeId).get(id)
  return stored !== undefined && !stored.removed && seenPlace(store, userId, placeId) !== undefined
}
