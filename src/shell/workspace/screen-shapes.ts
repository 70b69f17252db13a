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

/** The conversation that is open. */
export type OpenRoom = {
  readonly name: string
  readonly online: readonly string[]
  readonly unread: readonly string[]
  readonly bots: readonly ChatNativeBot[]
  /** Who is in each voice channel, by its id. */
  readonly voice: Readonly<Record<string, readonly { readonly id: string; readonly name: string }[]>>
}
