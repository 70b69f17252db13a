import { bot as contract } from '#modules/bot/contract.ts'
import type { Bot } from '#modules/bot/data.ts'
import { dropRequests } from '../actors/bot-approvals.ts'
import { accounts, nameOf, putAccount } from '../people/accounts.ts'
import { tellAcquaintances } from '../places/acquaintances.ts'
import { leavePlace } from '../places/bots.ts'
import { tellPlace } from '../places/place-lines.ts'
import { bots, directChats } from '../places/places.ts'
import { maySpeak } from '../places/scopes.ts'
import { removeTrigger, triggers } from '../places/triggers.ts'
import { giveBack } from '../places/wallets.ts'
import type { Change } from '../server/change.ts'

/** Takes a bot away with all that is its own. Its places tell who dismissed it, unless it goes with its maker's account. */
export function removeBot(change: Change, { id, name, makerId, placeId, alsoIn }: Bot, dismissedBy?: string) {
  const { store, now, publish } = change
  tellAcquaintances(change, id)
  const chats = [...directChats(store).values()].filter(({ members }) => members.some(member => member.id === id))
  // A chat of two keeps it: it has no other name.
  const pairs: string[] = chats.filter(({ members }) => members.length === 2).map(chat => chat.placeId)
  const data = { by: nameOf(store, dismissedBy ?? makerId), bot: name }
  const line = { kind: 'dismissed', text: name, author: { kind: 'bot', id }, authorName: name, data } as const
  for (const place of new Set([placeId, ...alsoIn, ...chats.map(chat => chat.placeId)])) {
    if (!pairs.includes(place)) leavePlace(change, id, place, [])
    // A chat of two may be somebody else's, who reads of it, too.
    const by = dismissedBy && (pairs.includes(place) ? id : dismissedBy)
    if (by && maySpeak(store, by, place)) tellPlace(change, by, place, line)
  }
  bots(store).remove(id)
  const routines = [...triggers.rows(store).values()].filter(({ target }) => target?.id === id)
  for (const routine of routines) removeTrigger(change, routine, makerId)
  dropRequests(change, id)
  giveBack(change, `bot:${id}`)
  // What it said keeps its name.
  const account = accounts(store).get(id)
  if (account) putAccount(change, { ...account, deletedAt: now })
  const removed = { id, makerId, removedAt: now }
  publish(contract, 'removed', removed)
  return removed
}
