import type { server } from '#modules/server/contract.ts'
import { emojis } from '../places/emojis.ts'
import { dropImage } from '../places/uploads.ts'
import type { Handlers } from '../server/handlers.ts'
import type { Store } from '../server/store.ts'
import { managedServer, seenServer } from './server-access.ts'

const MAX_EMOJIS = 250

type EmojiHandlers = Pick<Handlers<typeof server>, 'createEmoji' | 'renameEmoji' | 'removeEmoji' | 'listEmoji'>

export const emojiHandlers: EmojiHandlers = {
  createEmoji({ id, name, key }, context) {
    const { store, userId, now, newId, refuse, emit } = context
    managedServer(context, id, 'can_manage_emoji')
    if (!isName(name)) throw refuse('INVALID_EMOJI')
    if (isTaken(store, id, name)) throw refuse('NAME_TAKEN')
    if (emojis(store, id).size >= MAX_EMOJIS) throw refuse('LIMIT_REACHED')
    const emoji = { id: newId(), serverId: id, name, key, by: userId, createdAt: now, updatedAt: now }
    emojis(store, id).put(emoji.id, emoji)
    emit('emojiChanged', emoji)
    return emoji
  },

  renameEmoji({ id, emojiId, name }, context) {
    const { store, now, refuse, emit } = context
    managedServer(context, id, 'can_manage_emoji')
    const known = emojis(store, id).get(emojiId)
    if (!known) throw refuse('NOT_FOUND')
    if (!isName(name)) throw refuse('INVALID_EMOJI')
    if (known.name === name) return known
    if (isTaken(store, id, name)) throw refuse('NAME_TAKEN')
    const former = [...new Set([...(known.former ?? []), known.name])].filter(before => before !== name)
    const emoji = { ...known, name, former, updatedAt: now }
    emojis(store, id).put(emojiId, emoji)
    emit('emojiChanged', emoji)
    return emoji
  },

  removeEmoji({ id, emojiId }, context) {
    const { store, refuse, emit } = context
    managedServer(context, id, 'can_manage_emoji')
    const known = emojis(store, id).get(emojiId)
    if (!known) throw refuse('NOT_FOUND')
    emojis(store, id).remove(emojiId)
    dropImage(store, known.key, known.by)
    const removed = { id: emojiId, serverId: id }
    emit('emojiRemoved', removed)
    return removed
  },

  listEmoji: ({ id }, context) => [...emojis(context.store, seenServer(context, id).id).values()],
}

const isName = (name: string) => /^\w{2,32}$/.test(name)

const isTaken = (store: Store, serverId: string, name: string) =>
  [...emojis(store, serverId).values()].some(emoji => emoji.name.toLowerCase() === name.toLowerCase())
