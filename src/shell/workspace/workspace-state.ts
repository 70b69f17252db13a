import { createContext, use, type ReactNode } from 'react'
import type { BotSetup, ContinueSource, DialogRequest, SetDialog } from '#src/navigation/dialog-request.ts'
import type { ChatNativePerson, ChatNativeSelf } from '#src/people/looks/chat-person.ts'
import type { ChatNativeBot } from '#src/places/directory/chat-bot.ts'
import type { ChatNativeMember } from '#src/places/directory/chat-member.ts'
import type { ChatNativeServer } from '#src/places/directory/chat-server.ts'
import type { ServerRelation } from '#src/places/directory/use-server-view.ts'
import type { NotifyPrefs } from '#src/places/unread/use-notify-prefs.ts'
import type { SearchPaging } from '#src/channels/search/search-panel.tsx'
import type { PendingSends } from '#src/channels/send-queue/use-chat-outbox.ts'
import type { VoiceSnapshot } from '#src/voice/call/voice-snapshot.ts'
import type { FollowWays } from '../people/follow-ways.ts'
import type { PlaceState } from '../place/place-state.ts'
import type { OpenRoom } from './screen-shapes.ts'
import type { RoomNews } from './use-open-room.ts'

/** What every screen of the workspace shares. Its own layout makes it; screens and the shell's parts read it. */
export type WorkspaceState = PlaceState & {
  readonly me: ChatNativeSelf
  readonly servers: readonly ChatNativeServer[]

  /** The sidebar's parts of each screen's header. */
  readonly slots: HeaderSlots
  readonly room: OpenRoom | null
  /** Called by the open conversation. */
  readonly setRoomNews: (news: RoomNews | null) => void
  readonly pendingSends: PendingSends
  /** Of the open chat or server. */
  readonly people: readonly ChatNativePerson[]
  /** Those of them who see the open channel. */
  readonly audience: readonly ChatNativePerson[]
  readonly reachableBots: readonly ChatNativeBot[]
  readonly notify: NotifyPrefs

  readonly voice: VoiceSnapshot
  /** The chat of a direct call stands beside it. */
  readonly beside: boolean
  readonly setChatBeside: (beside: boolean) => void
  readonly openCallChat: () => void

  readonly can: (right: ServerRelation) => boolean
  /** May manage the server. */
  readonly admin: boolean
  readonly manageChannels: boolean
  readonly guest: boolean
  readonly moderate: (memberId: string) => boolean
  readonly myTimeout?: ChatNativeMember['timeout']

  readonly welcomeSteps: WelcomeSteps
  readonly firstServer: FirstServer
  readonly startFirstServer: () => void
  readonly joinFirstServer: (code: string) => void

  readonly startDm: (personId: string) => void
  readonly startInvite: () => void
  readonly startProject: (from?: ContinueSource) => void
  readonly askToDeleteProject: (serverId: string, channelId: string, name: string) => void
  readonly continueFrom?: ContinueSource
  readonly saveEdit: SaveEdit
  readonly isBlocked: (personId: string) => boolean
  readonly toggleBlock: (personId: string, name: string) => void
  readonly follow: FollowWays

  /** Opens a place, the thread and the message in it. An exact jump ends there or says that the message is gone. */
  readonly openFromInbox: (target: MessageTarget, exact?: boolean) => void
  readonly onOpenSourceMessage: (source: MessageSource) => void
  readonly sourcePlaceName: (placeId: string) => string | undefined

  /** The channels whose pinned messages and threads are on show. */
  readonly pinsFor: string | null
  readonly setPinsFor: (channelId: string | null) => void
  readonly threadsFor: string | null
  readonly setThreadsFor: (channelId: string | null) => void
  /** The message that the open conversation has to go to. */
  readonly jump: JumpTarget | null
  readonly onJumped: () => void
  readonly threadOpen: OpenThread | null
  readonly setThreadOpen: (thread: OpenThread | null) => void
  readonly search: SearchState | null
  readonly setSearch: (search: SearchQuery | null) => void
  readonly setSearchPaging: (paging: SearchState['paging']) => void
  readonly followSearch: FollowSearch
  /** The side panel takes the place of the conversation. */
  readonly covers: boolean

  /** Opens the making of a bot for a channel, or the changing of one. */
  readonly openSetup: (channelId: string, bot?: BotSetup['bot']) => void
  /** The bot whose computer is open. */
  readonly computer: OpenComputer | null
  readonly openComputer: (botId: string) => void
  readonly closeComputer: () => void
  readonly dialog: DialogRequest | null
  readonly setDialog: SetDialog
  /** The quick switcher is open. */
  readonly switching: boolean
  readonly setSwitching: (open: boolean) => void
}

/** A call, or a screen that is watched, stands in the place of the open conversation. */
export const isUnderCall = ({ voice, beside }: Pick<WorkspaceState, 'voice' | 'beside'>): boolean =>
  voice.watching !== null || (voice.callOpen && !beside)

export type OpenComputer = {
  readonly id: string
  /** The viewer's chat with the bot, once that is open. Null when it can't be opened. */
  readonly dmId?: string | null
}
export type HeaderSlots = { readonly leading?: ReactNode; readonly trailing?: ReactNode }
export type MessageTarget = {
  /** A server, or `dm:<id>`. */
  readonly room: string
  readonly channelId: string
  readonly thread?: string
  readonly message?: { readonly id: string; readonly at: number }
}
export type MessageSource = { readonly placeId: string; readonly messageId: string }
export type JumpTarget = {
  readonly channelId: string
  readonly id: string
  readonly at: number
  readonly exact: boolean
  /** When it was asked for, so that the same jump can be made again. */
  readonly n: number
}
export type OpenThread = {
  readonly channelId: string
  readonly threadId: string
  readonly focus?: Pick<JumpTarget, 'id' | 'at' | 'exact'>
}
export type SearchQuery = { readonly room: string; readonly query: string }
export type SearchState = SearchQuery & {
  /** The server and the channel in which it was asked. */
  readonly place: string
  readonly paging: SearchPaging
  /** Out of sight, and can be opened again. */
  readonly shut: boolean
}
/** Goes along to the place of the hit that was opened. */
export type FollowSearch = (opened: {
  readonly place: string
  readonly picked?: string
  readonly shut: boolean
}) => void
export type WelcomeSteps = { readonly done: readonly string[]; readonly mark: (step: string) => void }
export type FirstServer = { readonly busy?: 'start' | 'join'; readonly error?: string }
/** Runs an edit in the background, and offers to try again what failed, or to replace what somebody else has saved since. */
export type SaveEdit = <Patch>(
  id: string,
  patch: Patch,
  run: (id: string, patch: Patch, isSure: boolean) => Promise<unknown>,
  failure: string,
) => void

export const WorkspaceContext = createContext<WorkspaceState | null>(null)

/** Null outside of the workspace. */
export const useWorkspace = (): WorkspaceState | null => use(WorkspaceContext)
