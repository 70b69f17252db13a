import type { Bot } from '#modules/bot/data.ts'
import { newAccount, putAccount } from '../people/accounts.ts'
import { bots, botsIn, enterPlace, serverOf } from '../places/bots.ts'
import { placesOf } from '../places/places.ts'
import { mayIn } from '../places/rights.ts'
import { seesScope } from '../places/scopes.ts'
import type { Caller } from '../server/handlers.ts'
import type { Store } from '../server/store.ts'

type Wanted = Omit<Bot, 'id' | 'placeId' | 'alsoIn' | 'makerId' | 'createdAt' | 'updatedAt'>

/** Makes a bot in a place, with an account under which it speaks. Asked for again it is the same bot. */
export function makeBot(
  context: Caller<'NAME_TAKEN' | 'PLACE_NOT_FOUND' | 'NOT_ALLOWED' | 'NO_PLACE'>,
  wanted: Wanted,
  chosen: string | undefined,
): { readonly bot: Bot; readonly isNew: boolean } {
  const { store, userId, now, newId, refuse } = context
  const placeId = chosen ?? placesOf(store, userId)[0]?.id
  if (!placeId) throw refuse('NO_PLACE')
  if (!seesBotPlace(store, userId, placeId)) throw refuse('PLACE_NOT_FOUND')
  const serverId = serverOf(store, placeId)
  if (serverId && !mayIn(store, serverId, userId, 'can_create_bots')) throw refuse('NOT_ALLOWED')

  const namesake = findNamesake(store, placeId, wanted.name)
  if (namesake) {
    const isSame = namesake.makerId === userId && namesake.job === wanted.job && namesake.placeId === placeId
    if (!isSame) throw refuse('NAME_TAKEN')
    return { bot: namesake, isNew: false }
  }

  const id = newId()
  // Usernames are for those who sign in.
  const identity = { id, authId: id, name: id, email: `${id}@bots.invalid`, kind: 'bot' as const, madeBy: userId }
  putAccount(context, { ...newAccount(context, identity), isGuest: false, displayName: wanted.name })
  const bot = { ...wanted, id, placeId, alsoIn: [], makerId: userId, createdAt: now, updatedAt: now }
  bots(store).put(id, bot)
  enterPlace(context, id, placeId)
  return { bot, isNew: true }
}

export const findNamesake = (store: Store, placeId: string, name: string): Bot | undefined =>
  botsIn(store, placeId).find(bot => bot.name.toLowerCase() === name.toLowerCase())

/** A project's place is its channel's. */
export const seesBotPlace = (store: Store, userId: string, placeId: string): boolean =>
  seesScope(store, userId, placeId.includes(':') ? placeId : `channel:${placeId}`)
