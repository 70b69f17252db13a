import type { VoiceRooms } from '#src/channels/room/use-place-roster.ts'
import type { BotMood } from '#src/people/avatars/avatar-member.ts'
import type { ChatNativeBot } from '#src/places/directory/chat-bot.ts'
import type { VoiceControls } from '#src/host/voice-state-reporter.tsx'

// What the shell itself reads of the screens that it puts together. What they have fits these shapes.

/** A call, as `join` names it. A direct chat has no server. */
export type VoiceTarget = {
  readonly serverId?: string
  readonly serverName?: string
  readonly channelId: string
  readonly channelName: string
  readonly dm?: boolean
  readonly pair?: boolean
}

/** The page's one call. */
export type Voice = Omit<VoiceControls, 'target'> & {
  readonly target: VoiceTarget | null
  readonly callOpen: boolean
  /** Whose shared screen fills the window. */
  readonly watching: string | null
  readonly join: (target: VoiceTarget) => Promise<boolean>
  /** Calls somebody in a direct chat. `wait`: until they answer. */
  readonly call: (
    target: VoiceTarget,
    callee: { readonly id: string; readonly name: string },
    options: { readonly wait: boolean; readonly selfId: string },
  ) => Promise<unknown>
  readonly openCall: () => void
  readonly stopWatching: () => void
}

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
  /** Who is in each voice channel, by its id. */
  readonly voice: VoiceRooms

  // Known only while the conversation itself is open.
  readonly moods?: ReadonlyMap<string, BotMood>
  readonly dismiss?: (bot: ChatNativeBot) => Promise<void>
  readonly jumpToPresent?: () => void
}
