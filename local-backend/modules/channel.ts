import { channel } from '#modules/channel/contract.ts'
import type { Channel } from '#modules/channel/data.ts'
import { changingRights } from '../places/changing-rights.ts'
import { markRead } from '../places/marks.ts'
import { members } from '../places/members.ts'
import { newestIn } from '../places/messages.ts'
import { channels, homes, isOpen, seenPlace, seesChannel, servers } from '../places/places.ts'
import { letSee, mayIn } from '../places/rights.ts'
import { projectOf } from '../places/scopes.ts'
import type { Change } from '../server/change.ts'
import { givenFields } from '../server/fields.ts'
import { defineHandlers, type Caller } from '../server/handlers.ts'
import type { Store } from '../server/store.ts'
import { pinHandlers } from './channel-pins.ts'
import { threadHandlers } from './channel-threads.ts'

/** The channel that each sender's own key stands for, by `<person> <server> <key>`. */
const clientKeys = (store: Store) => store.table<string>('channelKeys')

export const channelModule = defineHandlers(channel, {
  create({ key: given, id: chosen, ...fields }, context) {
    const { store, userId, newId, refuse } = context
    const { serverId } = fields
    if (!isOpen(servers(store).get(serverId)) || !members(store, serverId).get(userId)) throw refuse('NOT_FOUND')
    if (!mayIn(store, serverId, userId, 'can_manage_channels')) throw refuse('NOT_ALLOWED')
    const key = given && `${userId} ${serverId} ${given}`
    const known = channels(store, serverId).get(chosen ?? (key && clientKeys(store).get(key)) ?? '')
    if (known && seesChannel(store, userId, known)) return known
    const id = chosen ?? newId()
    // A project's channel has its id, and whoever runs the channel's server has a say in the project. Under any other id
    // somebody else may keep something, which would be the channel's from then on.
    const isForeign = chosen !== undefined && !projectOf(store, userId, id, 'write')
    if (homes(store).get(id) || isForeign) throw refuse('NOT_ALLOWED')
    if (key) clientKeys(store).put(key, id)
    // The person who makes a private channel is let in, whatever their role.
    if (fields.private) letSee(context, { id, serverId }, [`user:${userId}`], userId)
    return addChannel(context, { ...fields, id, archived: false })
  },

  rename: ({ id, name }, context) => change(context, managedChannel(context, id), { name }),

  setTopic: ({ id, topic }, context) => change(context, workedChannel(context, id), { topic }),

  configure({ id, serverId: _server, ...given }, context) {
    const isIcon = Object.keys(givenFields(given)).every(name => name === 'mark')
    const before = isIcon ? workedChannel(context, id) : managedChannel(context, id)
    const { serverId } = before
    return changingRights(context, serverId, () => change(context, before, givenFields(given)))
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
    const known = workedChannel(context, id)
    if (known.archived === archived) return known
    return changingRights(context, known.serverId, () => change(context, known, { archived }))
  },

  list({ serverId, includeArchived }, { store, userId, refuse }) {
    if (!isOpen(servers(store).get(serverId)) || !members(store, serverId).get(userId)) throw refuse('NOT_FOUND')
    const seen = [...channels(store, serverId).values()].filter(
      known => (includeArchived || !known.archived) && seesChannel(store, userId, known),
    )
    return { items: inOrder(seen) }
  },

  get: ({ id }, context) => seenChannel(context, id),

  markRead({ placeId }, context) {
    const { store, userId, now, refuse } = context
    const place = seenPlace(store, userId, placeId)
    if (!place) throw refuse('NOT_FOUND')
    const mark = markRead(context, userId, place, newestIn(store, placeId)?.at ?? now)
    return { readAt: mark.readThrough }
  },

  ...pinHandlers,
  ...threadHandlers,
})

export function addChannel({ store, publish }: Change, made: Channel): Channel {
  channels(store, made.serverId).put(made.id, made)
  homes(store).put(made.id, made.serverId)
  publish(channel, 'created', made)
  return made
}

function seenChannel({ store, userId, refuse }: Caller, id: string): Channel {
  const known = channels(store, homes(store).get(id) ?? '').get(id)
  if (!known || !seesChannel(store, userId, known)) throw refuse('NOT_FOUND')
  return known
}

function managedChannel(context: Caller<'NOT_FOUND' | 'NOT_ALLOWED'>, id: string): Channel {
  const known = seenChannel(context, id)
  if (!mayIn(context.store, known.serverId, context.userId, 'can_manage_channels')) throw context.refuse('NOT_ALLOWED')
  return known
}

/** Whoever works in a project changes its goal and its icon, sets it aside and brings it back. */
function workedChannel(context: Caller<'NOT_FOUND' | 'NOT_ALLOWED'>, id: string): Channel {
  return projectOf(context.store, context.userId, id, 'write') ? seenChannel(context, id) : managedChannel(context, id)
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
