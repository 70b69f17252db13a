import type { Bot } from '#modules/bot/data.ts'
import type { ChatNativeBot } from '#src/places/directory/chat-bot.ts'
import { draftFields, type DraftValues, draftValuesOf } from './draft-values.ts'

/** A bot that somebody wants changed, as it was then. */
export type EditedBot = Pick<ChatNativeBot, 'id' | 'name' | 'prompt' | 'personality' | 'face'>

export const editedValues = ({ name, prompt: job, personality, face }: EditedBot): DraftValues =>
  draftValuesOf({ name, job, personality, face })

/** When each bot was changed last, before anybody asked for one. Of some only the id is known. */
export type KnownBots = ReadonlyMap<string, string>

/** Of a bot that both lists have, the newer state. */
export function newestBots(listed: readonly Bot[], fresh: readonly Bot[]): readonly Bot[] {
  const bots = new Map(listed.map(bot => [bot.id, bot]))
  for (const bot of fresh) {
    const known = bots.get(bot.id)
    if (!known || bot.updatedAt >= known.updatedAt) bots.set(bot.id, bot)
  }
  return [...bots.values()]
}

/** The bot that came of what the person wrote; nothing while there is none. */
export function findMadeBot(bots: readonly Bot[], known: KnownBots, edited: EditedBot | undefined): Bot | undefined {
  if (!edited)
    return bots.filter(({ id }) => !known.has(id)).toSorted((a, b) => (a.createdAt < b.createdAt ? 1 : -1))[0]
  const bot = bots.find(({ id }) => id === edited.id)
  if (!bot) return undefined
  const before = known.get(bot.id)
  const [was, is] = [editedValues(edited), draftValuesOf(bot)]
  const isChanged = Boolean(before && before !== bot.updatedAt) || draftFields.some(field => was[field] !== is[field])
  return isChanged ? bot : undefined
}
