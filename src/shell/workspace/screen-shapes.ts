import type { VoiceRooms } from '#src/channels/room/use-place-roster.ts'
import type { BotMood } from '#src/people/avatars/avatar-member.ts'
import type { ChatNativeBot } from '#src/places/directory/chat-bot.ts'

// What the shell itself reads of the screens that it puts together. What they have fits these shapes.

/** Who is around the open place. */
export type OpenRoom = {
  /** The server, or `dm:<id>`. */
  readonly name: string
  /** Ids of people. */
  readonly online: readonly string[]
  readonly unread: readonly string[]
  /** Every bot that is known here, also the person's own ones from elsewhere. */
  readonly botIdentities: readonly ChatNativeBot[]
  /** The bots of the open channel. */
  readonly bots: readonly ChatNativeBot[]
  /** Until then there may be more of them. */
  readonly isBotListKnown: boolean
  /** Who is in each voice channel, by its id. */
  readonly voice: VoiceRooms

  // Known only while the conversation itself is open.
  readonly moods?: ReadonlyMap<string, BotMood>
  readonly dismiss?: (bot: ChatNativeBot) => Promise<void>
  readonly jumpToPresent?: () => void
}
