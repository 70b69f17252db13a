import { channel } from '#modules/channel/contract.ts'
import type { Channel, Pin } from '#modules/channel/data.ts'
import { accounts, shownName } from '../people/accounts.ts'
import { recordDeed } from '../places/audit.ts'
import { markRead } from '../places/marks.ts'
import { members } from '../places/members.ts'
import { messagePlaces, messagesIn, newestIn, say } from '../places/messages.ts'
import { channels, homes, isOpen, moderates, peopleIn, seenPlace, seesChannel, servers } from '../places/places.ts'
import { mayIn } from '../places/rights.ts'
import type { Change } from '../server/change.ts'
import type { Refusal } from '../server/endpoint.ts'
import { defineHandlers } from '../server/handlers.ts'
import type { Store } from '../server/store.ts'
import { threadHandlers } from './channel-threads.ts'

/** The channel that each sender's own key stands for, by `<person> <server> <key>`. */
const clientKeys = (store: Store) => store.table<string>('channelKeys')
const pins = (store: Store, placeId: string) => store.table<Pin>(`pins ${placeId}`)

export const channelModule = defineHandlers(channel, {
  create({ key: given, id: chosen, ...fields }, context) {
    const { store, userId, newId, refuse } = context
    const { serverId } = fields
    if (!isOpen(servers(store).get(serverId)) || !members(store, serverId).get(userId)) throw refuse('NOT_FOUND')
    if (!mayIn(store, serverId, userId, 'can_manage_channels')) throw refuse('NOT_ALLOWED')
    const key = given && `${userId} ${serverId} ${given}`
    const known = channels(store, serverId).get(chosen ?? (key && clientKeys(store).get(key)) ?? '')
    if (known) return known
    const id = chosen ?? newId()
    if (homes(store).get(id)) throw refuse('NOT_ALLOWED')
    if (key) clientKeys(store).put(key, id)
    return addChannel(context, { ...fields, id, archived: false })
  },

  rename: ({ id, name }, context) => change(context, managedChannel(context, id), { name }),

  setTopic: ({ id, topic }, context) => change(context, managedChannel(context, id), { topic }),

  configure({ id, serverId: _server, ...given }, context) {
    const { store, userId } = context
    const before = managedChannel(context, id)
    const seers = peopleIn(store, { id: `channel:${id}`, channel: before })
    // Null takes a setting off, one left out keeps its value.
    const settings = Object.entries(given).filter(([, value]) => value !== undefined)
    const changed = change(
      context,
      before,
      Object.fromEntries(settings.map(([name, value]) => [name, value ?? undefined])),
    )
    if (!!before.private === !!changed.private) return changed

    const target = { targetId: id, targetName: changed.name, detail: { private: !!changed.private } }
    recordDeed(context, { serverId: changed.serverId, kind: 'channel_access', by: userId, ...target })
    for (const seer of seers) {
      if (seesChannel(store, seer, changed)) continue
      for (const what of ['messages', 'pins']) context.revoke(seer, `places:channel:${id}:${what}`)
    }
    return changed
  },

  move({ id, category, after }, context) {
    const moved = managedChannel(context, id)
    const { store, refuse } = context
    if (category !== undefined) change(context, moved, { category: category || undefined })
    if (after !== undefined) {
      const others = inOrder(channels(store, moved.serverId).values()).filter(other => other.id !== id)
      const index = after === null ? 0 : others.findIndex(other => other.id === after) + 1
      if (after !== null && index === 0) throw refuse('NOT_FOUND')
      const order = [...others.slice(0, index), moved, ...others.slice(index)]
      for (const [place, { id: other }] of order.entries()) {
        const known = channels(store, moved.serverId).get(other)
        if (known && known.order !== place) change(context, known, { order: place })
      }
    }
    return channels(store, moved.serverId).get(id) ?? moved
  },

  archive({ id, archived }, context) {
    const known = managedChannel(context, id)
    return known.archived === archived ? known : change(context, known, { archived })
  },

  list({ serverId, includeArchived }, { store, userId, refuse }) {
    if (!isOpen(servers(store).get(serverId)) || !members(store, serverId).get(userId)) throw refuse('NOT_FOUND')
    const seen = [...channels(store, serverId).values()].filter(
      known => (includeArchived || !known.archived) && seesChannel(store, userId, known),
    )
    return { items: inOrder(seen) }
  },

  get: ({ id }, context) => seenChannel(context, id),

  pin({ messageId, placeId = '', pinned }, context) {
    const { store, userId, now, newId, refuse, emit } = context
    const place = seenPlace(store, userId, placeId || (messagePlaces(store).get(messageId) ?? ''))
    const stored = place && messagesIn(store, place.id).get(messageId)
    if (!stored || stored.removed) throw refuse('NOT_FOUND')
    if ('channel' in place && !moderates(store, userId, place)) throw refuse('NOT_ALLOWED')

    const table = pins(store, place.id)
    const was = table.get(messageId) !== undefined
    const state = pinned ?? !was
    if (state === was) return { pinned: state }
    if (!state) table.remove(messageId)
    else {
      table.put(messageId, { placeId: place.id, messageId, by: userId })
      const account = accounts(store).get(userId)
      say(context, place, {
        id: newId(),
        placeId: place.id,
        author: { kind: 'person', id: userId },
        authorName: account ? shownName(account) : '',
        kind: 'pinned',
        text: '',
        at: now,
        replyTo: messageId,
        attachments: [],
        reactions: [],
      })
    }
    emit('pinned', { placeId: place.id, messageId, pinned: state })
    return { pinned: state }
  },

  pins({ placeId }, { store, userId, refuse }) {
    if (!seenPlace(store, userId, placeId)) throw refuse('NOT_FOUND')
    const there = [...pins(store, placeId).values()].filter(
      ({ messageId }) => !messagesIn(store, placeId).get(messageId)?.removed,
    )
    return { items: there }
  },

  markRead({ placeId }, context) {
    const { store, userId, now, refuse } = context
    const place = seenPlace(store, userId, placeId)
    if (!place) throw refuse('NOT_FOUND')
    const mark = markRead(context, userId, place, newestIn(store, placeId)?.at ?? now)
    return { readAt: mark.readThrough }
  },

  ...threadHandlers,
})

export function addChannel({ store, publish }: Change, made: Channel): Channel {
  channels(store, made.serverId).put(made.id, made)
  homes(store).put(made.id, made.serverId)
  publish(channel, 'created', made)
  return made
}

export type Caller = Change & {
  readonly userId: string
  readonly refuse: (code: 'NOT_FOUND') => Refusal
}

export function seenChannel({ store, userId, refuse }: Caller, id: string): Channel {
  const known = channels(store, homes(store).get(id) ?? '').get(id)
  if (!known || !seesChannel(store, userId, known)) throw refuse('NOT_FOUND')
  return known
}

function managedChannel(
  context: Caller & { readonly refuse: (code: 'NOT_FOUND' | 'NOT_ALLOWED') => Refusal },
  id: string,
): Channel {
  const known = seenChannel(context, id)
  if (!mayIn(context.store, known.serverId, context.userId, 'can_manage_channels')) throw context.refuse('NOT_ALLOWED')
  return known
}

function change({ store, publish }: Change, { id, serverId }: Channel, fields: Partial<Channel>): Channel {
  const known = channels(store, serverId).get(id)
  if (!known) throw new Error(`No channel ${id}`)
  const changed = { ...known, ...fields }
  channels(store, serverId).put(id, changed)
  publish(channel, 'changed', changed)
  return changed
}

/** Lowest order first; those without one follow, oldest first. */
const inOrder = (list: Iterable<Channel>) =>
  [...list].sort((a, b) => (a.order ?? Infinity) - (b.order ?? Infinity) || 0)
