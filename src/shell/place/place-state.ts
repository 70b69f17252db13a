import type { ServerView } from '#src/places/directory/use-server-view.ts'
import type { ChatNativeBot } from '#src/places/directory/chat-bot.ts'
import type { ChatNativeChannel } from '#src/places/directory/chat-channel.ts'
import type { ChatNativeServer } from '#src/places/directory/chat-server.ts'
import type { ChatNativeDm } from '#src/places/directory/direct-chat.ts'
import type { FeatureFlags } from '#src/backend/flags/feature-flags.ts'
import type { NavigateTo } from '#src/navigation/navigation.ts'
import type { ChatNativeSelf } from '#src/people/looks/chat-person.ts'

/** What is open: a server's channel or a direct chat, which shows as a text channel without a server. */
export type OpenChannel = Pick<ChatNativeChannel, '_id' | 'server_id' | 'name' | 'type'> & Partial<ChatNativeChannel>

/** Where in the workspace the person is, and what lies around. */
export type PlaceState = {
  /** A server, or "dms" for the direct chats. */
  readonly sid?: string
  /** A channel, a direct chat, or one of the server's own pages. */
  readonly cid?: string
  readonly navigate: NavigateTo
  readonly me?: ChatNativeSelf
  readonly servers?: readonly ChatNativeServer[]

  readonly server?: ServerView
  /** Why the service closed it. */
  readonly serverClosed?: string
  readonly serverError?: Error
  readonly serverRetrying: boolean
  readonly retryServer: () => void

  readonly dms?: readonly ChatNativeDm[]
  readonly ownBots: readonly ChatNativeBot[]
  readonly dm?: ChatNativeDm
  readonly channel?: OpenChannel
  /** `dm:<id>` of the open chat, else `sid`. */
  readonly openRoom?: string

  /** `dm:<id>` of chats and ids of servers with something unread. */
  readonly unreadRooms: readonly string[]
  readonly unreadChannels: readonly string[]

  readonly flags: FeatureFlags
}
