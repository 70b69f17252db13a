import { account as contract } from '#modules/account/contract.ts'
import { accounts } from '../people/accounts.ts'
import { blocks } from '../people/blocks.ts'
import { notifyPrefs } from '../people/notify-prefs.ts'
import { removePassword } from '../people/passwords.ts'
import { closeSessions } from '../people/sessions.ts'
import { tellAcquaintances } from '../places/acquaintances.ts'
import { botTemplates } from '../places/bots.ts'
import { inboxEntries } from '../places/inbox.ts'
import { leaveServer } from '../places/leaving.ts'
import { messagePlaces, messagesIn } from '../places/messages.ts'
import { bots, servers } from '../places/places.ts'
import { dropImage } from '../places/uploads.ts'
import type { Change } from '../server/change.ts'
import type { Table } from '../server/store.ts'
import { removeBot } from './bot-removal.ts'
import { calls, computers } from './computer.ts'

/** Takes away all that is stored about a person. What they said stays, without their name. */
export function eraseAccount(change: Change, id: string, removedBy: string) {
  const { store, now, publish } = change
  tellAcquaintances(change, id)
  for (const [messageId, placeId] of messagePlaces(store).entries()) {
    const stored = messagesIn(store, placeId).get(messageId)
    if (stored?.message.author.id !== id) continue
    const { kind, text } = stored.message
    // Without its text, pages write who joined by this name.
    const message = { ...stored.message, authorName: 'Deleted user', text: kind === 'joined' ? '' : text }
    messagesIn(store, placeId).put(messageId, { ...stored, message })
  }
  for (const bot of bots(store).values()) if (bot.makerId === id) removeBot(change, bot)
  for (const { code, by } of botTemplates(store).values()) if (by === id) botTemplates(store).remove(code)
  for (const server of servers(store).values()) leaveServer(change, server.id, id)

  const known = accounts(store).get(id)
  if (known?.avatar) dropImage(store, known.avatar, id)
  const own = [blocks, notifyPrefs, inboxEntries, computers, calls].map(tableOf => empty(tableOf(store, id)))
  const removed = own.reduce((sum, count) => sum + count, known ? 1 : 0)
  accounts(store).remove(id)
  removePassword(store, id)
  const result = { id, authId: known?.authId, removed, removedBy, removedAt: now }
  publish(contract, 'removed', result)
  closeSessions(store, id)
  return result
}

function empty(table: Table<unknown>): number {
  const keys = Array.from(table.entries(), ([key]) => key)
  for (const key of keys) table.remove(key)
  return keys.length
}
