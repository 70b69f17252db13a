import type { z } from '#core/zod.ts'
import type { Bot } from '#modules/bot/data.ts'
import { numberedName } from '#modules/bot/numbered-name.ts'
import type { Message } from '#modules/message/data.ts'
import type { BotDeed } from '#modules/message/place-lines.ts'
import { newAccount, putAccount } from '../people/accounts.ts'
import { tellAcquaintances } from '../places/acquaintances.ts'
import { botsIn, enterPlace } from '../places/bots.ts'
import { beginChat } from '../places/direct-chats.ts'
import { tellPlace } from '../places/place-lines.ts'
import { bots } from '../places/places.ts'
import { mayAround, maySpeak, seesScope } from '../places/scopes.ts'
import type { Change } from '../server/change.ts'
import { notAllowed } from '../server/endpoint.ts'
import type { Store } from '../server/store.ts'

type Wanted = Omit<Bot, 'id' | 'placeId' | 'alsoIn' | 'makerId' | 'createdAt' | 'updatedAt'>

type Made = {
  readonly bot: Bot
  readonly isNew: boolean
  /** What the place says about a new one. */
  readonly line?: Message | undefined
}

/**
 * Makes a bot in a place, with an account under which it speaks. Without a place it is at home in a chat with its maker.
 * Asked for again it is the same bot.
 */
export function makeBot(
  context: Change & {
    readonly userId: string
    readonly refuse: (code: 'NAME_TAKEN' | 'PLACE_NOT_FOUND' | 'NOT_ALLOWED') => Error
  },
  wanted: Wanted,
  chosen: string | undefined,
  /** Such as the bot that it was made from. */
  told: z.input<typeof BotDeed> = {},
): Made {
  const { store, userId, now, newId, refuse } = context
  if (chosen && !seesScope(store, userId, chosen)) throw refuse('PLACE_NOT_FOUND')
  // The place tells of a new bot in its maker's words.
  if (chosen && !maySpeak(store, userId, chosen)) throw notAllowed('You can’t make a bot here.')
  if (chosen && !mayAround(store, userId, chosen, 'can_create_bots')) throw refuse('NOT_ALLOWED')

  const namesake = chosen ? findNamesake(store, chosen, wanted.name) : findPrivate(store, userId, wanted.name)
  if (namesake) {
    const isHere = !chosen || namesake.placeId === chosen
    if (namesake.makerId !== userId || namesake.job !== wanted.job || !isHere) throw refuse('NAME_TAKEN')
    return { bot: namesake, isNew: false }
  }

  const id = newId()
  // Usernames are for those who sign in.
  const identity = { id, authId: id, name: id, email: `${id}@bots.invalid`, kind: 'bot' as const, madeBy: userId }
  putAccount(context, { ...newAccount(context, identity), isGuest: false, displayName: wanted.name })
  const placeId = chosen ?? beginChat(context, [userId, id]).placeId
  const bot = { ...wanted, id, placeId, alsoIn: [], makerId: userId, createdAt: now, updatedAt: now }
  bots(store).put(id, bot)
  enterPlace(context, id, placeId)
  tellAcquaintances(context, id)
  const line = tellPlace(context, userId, placeId, { kind: 'spawned', text: bot.job, data: { bot: bot.name, ...told } })
  return { bot, isNew: true, line }
}

/** One's own bot that is at home in a chat with oneself. */
const findPrivate = (store: Store, userId: string, name: string): Bot | undefined =>
  [...bots(store).values()].find(
    bot => bot.makerId === userId && bot.placeId.startsWith('dm:') && bot.name.toLowerCase() === name.toLowerCase(),
  )

/** The name, or with a number when a bot of the place has it. */
export function freeBotName(store: Store, placeId: string, wanted: string): string {
  let name = wanted
  for (let number = 2; findNamesake(store, placeId, name); number++) name = numberedName(wanted, number)
  return name
}

export const findNamesake = (store: Store, placeId: string, name: string): Bot | undefined =>
  botsIn(store, placeId).find(bot => bot.name.toLowerCase() === name.toLowerCase())
