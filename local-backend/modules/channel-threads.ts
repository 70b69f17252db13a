import { channel } from '#modules/channel/contract.ts'
import type { ChannelThread } from '#modules/channel/data.ts'
import { messagesIn } from '../places/messages.ts'
import { homes, moderates, threads } from '../places/places.ts'
import { givenFields } from '../server/fields.ts'
import type { Handlers } from '../server/handlers.ts'
import { placeFor } from './place-access.ts'

type ThreadHandlers = Pick<Handlers<typeof channel>, 'createThread' | 'updateThread' | 'listThreads'>

export const threadHandlers: ThreadHandlers = {
  createThread({ parentId, messageId, ...given }, context) {
    const { store, userId, now, newId, refuse, emit } = context
    const place = placeFor(context, `channel:${parentId}`)
    const starter = messagesIn(store, `channel:${parentId}`).get(messageId)
    // Threads have no threads of their own.
    if (!('channel' in place) || place.thread || !starter || starter.removed) throw refuse('NOT_FOUND')
    const { serverId } = place.channel
    const known = [...threads(store, serverId).values()].find(thread => thread.messageId === messageId)
    if (known) return known

    const state = { createdBy: userId, count: 0, archived: false, pinned: false, createdAt: now, updatedAt: now }
    const thread: ChannelThread = { ...given, id: newId(), serverId, parentId, messageId, ...state }
    threads(store, serverId).put(thread.id, thread)
    homes(store).put(thread.id, serverId)
    emit('threadChanged', thread)
    return thread
  },

  updateThread({ id, serverId: _server, ...given }, context) {
    const { store, userId, now, refuse, emit } = context
    const place = placeFor(context, `channel:${id}`)
    const known = 'thread' in place ? place.thread : undefined
    if (!known) throw refuse('NOT_FOUND')
    if (known.createdBy !== userId && !moderates(store, userId, place)) throw refuse('NOT_ALLOWED')
    const changed = { ...known, ...givenFields(given), updatedAt: now }
    threads(store, known.serverId).put(id, changed)
    emit('threadChanged', changed)
    return changed
  },

  listThreads({ parentId, includeArchived }, context) {
    const { store, refuse } = context
    const place = placeFor(context, `channel:${parentId}`)
    if (!('channel' in place)) throw refuse('NOT_FOUND')
    const all = [...threads(store, place.channel.serverId).values()]
    const listed = all.filter(thread => thread.parentId === parentId && (includeArchived || !thread.archived))
    return { items: listed.toSorted((one, other) => lastOf(other).localeCompare(lastOf(one))) }
  },
}

/** When something was last said in it. Forums show the first ones of the list. */
const lastOf = ({ lastAt, createdAt }: ChannelThread) => lastAt ?? createdAt
