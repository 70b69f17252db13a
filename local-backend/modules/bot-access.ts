import type { Bot } from '#modules/bot/data.ts'
import { bots } from '../places/places.ts'
import type { Caller } from '../server/handlers.ts'

/** A bot that the caller made. */
export function ownBot({ store, userId, refuse }: Caller, id: string): Bot {
  const known = bots(store).get(id)
  if (known?.makerId !== userId) throw refuse('NOT_FOUND')
  return known
}
