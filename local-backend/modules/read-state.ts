import { readState } from '#modules/read-state/contract.ts'
import { accounts } from '../people/accounts.ts'
import { setNotifyPref } from '../people/notify-prefs.ts'
import { markRead, markUnread } from '../places/marks.ts'
import { messagePlaces, messagesIn, newestIn, saidAt } from '../places/messages.ts'
import { placesOf, seenPlace } from '../places/places.ts'
import { notifyOf, unreadIn, type Unread } from '../places/unread.ts'
import { shortLine, timeAfter } from '../server/fields.ts'
import { defineHandlers } from '../server/handlers.ts'
import { pageOf } from '../server/paging.ts'
import type { Store } from '../server/store.ts'

const MAX_NOTICE = 200

/** Who asked not to be disturbed, beside those whose status says so. */
const quiet = (store: Store) => store.table<true>('quiet')

export const readStateModule = defineHandlers(readState, {
  markRead({ placeId, through }, context) {
    const { store, userId, now, refuse } = context
    const place = seenPlace(store, userId, placeId, true) // a server is marked read with all that it ever had
    if (!place) throw refuse('NOT_FOUND')
    const upTo = through ? timeAfter(through, 0) : (newestIn(store, placeId)?.at ?? '')
    // Nobody has read what isn't said yet, even if their clock is ahead.
    return markRead(context, userId, place, upTo < now ? upTo : now)
  },

  markUnread({ messageId, placeId, at }, context) {
    const { store, userId, refuse } = context
    const place = seenPlace(store, userId, placeId ?? messagePlaces(store).get(messageId) ?? '')
    const from = place && (messagesIn(store, place.id).get(messageId)?.message.at ?? at)
    if (!place || !from) throw refuse('NOT_FOUND')
    return markUnread(context, userId, place, from)
  },

  // Counts are worked out from the messages themselves, so there is nothing to add to.
  recordMessage({ placeId }, { store, userId }) {
    const place = seenPlace(store, userId, placeId)
    const { unread = 0, mentions = 0 } = (place && unreadIn(store, userId, place)?.entry) ?? {}
    return { placeId, unread, mentions }
  },

  setPreferences({ dnd, placeId, muted }, context) {
    const { store, userId, refuse } = context
    if (dnd) quiet(store).put(userId, true)
    if (dnd === false) quiet(store).remove(userId)
    const state = { dnd: quiet(store).get(userId) ?? false }
    if (!placeId) return state

    const place = seenPlace(store, userId, placeId)
    if (!place) throw refuse('NOT_FOUND')
    if (muted !== undefined) {
      setNotifyPref(context, { userId, target: placeId, muteMinutes: muted ? null : 0 })
    }
    return { ...state, placeId, muted: notifyOf(store, userId, place).muted }
  },

  mine(paging, { store, userId, refuse }) {
    const page = pageOf(
      {
        list: `unread ${userId}`,
        rows: unreadOf(store, userId).filter(({ entry, muted }) => !muted || entry.mentions > 0),
        keyOf: ({ entry }) => `${entry.latestAt} ${entry.placeId}`,
        newestFirst: true,
      },
      paging,
    )
    if (!page) throw refuse('INVALID_CURSOR')
    return { ...page, items: page.items.map(({ entry }) => entry) }
  },

  setLevel({ placeId, level }, context) {
    const { store, userId, refuse } = context
    if (!seenPlace(store, userId, placeId)) throw refuse('NOT_FOUND')
    setNotifyPref(context, { userId, target: placeId, level })
    return { placeId, level }
  },

  level({ placeId }, { store, userId, refuse }) {
    const place = seenPlace(store, userId, placeId)
    if (!place) throw refuse('NOT_FOUND')
    return { placeId, level: notifyOf(store, userId, place).level }
  },

  notices: ({ since = '' }, { store, userId }) => ({ items: noticesOf(store, userId, since) }),
})

const unreadOf = (store: Store, userId: string): Unread[] =>
  placesOf(store, userId).flatMap(place => unreadIn(store, userId, place) ?? [])

/** Oldest first, so that a server's newest notice comes last. */
function noticesOf(store: Store, userId: string, since: string) {
  if (quiet(store).get(userId) || accounts(store).get(userId)?.status === 'dnd') return []
  const notices = unreadOf(store, userId).flatMap(({ entry, muted, latest, latestMention }) => {
    const said = entry.level === 'all' ? latest : entry.level === 'mentions' ? latestMention : undefined
    const at = said ? saidAt(said) : ''
    if (!said || muted || at <= since) return []
    const { id: messageId, authorName, placeId, text } = said.message
    const kind = said === latestMention ? ('mention' as const) : ('message' as const)
    return { messageId, at, authorName, text: shortLine(text, MAX_NOTICE), placeId, kind, parentId: entry.parentId }
  })
  return notices.sort((a, b) => (a.at < b.at ? -1 : 1))
}
