import { z } from '#core/zod.ts'

const text = z.string().optional()
const flag = z.boolean().optional()

/** What the line of a bot that was made or dismissed carries, or of a project or thread that was started. */
export const BotDeed = z.object({
  by: text,
  bot: text,
  prompt: text,
  /** The bot that this one was made from. */
  from: text,
  project: flag,
  lead: flag,
  /** The chat in which the bot was set up. */
  setup: text,
  /** It ended on its own. */
  idle: flag,
})

/** What the line of a moderator's deed carries. */
export const ModeratorDeed = z.object({
  /** `kicked`, `banned`, `timeout`, `untimeout`, `unbanned` or `role`; any other means a deleted message. */
  action: text,
  target: text,
  minutes: z.number().optional(),
  /** The role was given, not taken. */
  on: flag,
  role: text,
})
