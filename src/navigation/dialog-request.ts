import { createContext } from 'react'
import type { InviteOptions } from '#modules/member/invite-options.ts'

/** Asks for one of the dialogs that every screen shares. */
export type DialogRequest = { [Kind in keyof Requests]: { readonly kind: Kind } & Requests[Kind] }[keyof Requests]

/** Shows a dialog in place of the one that is open; null closes it. */
export type SetDialog = (request: DialogRequest | null) => void

/** The workspace shows the dialogs. Outside of it there are none. */
export const DialogRequestContext = createContext<SetDialog>(() => {})

/** A conversation that is carried on in a project. */
export type ContinueSource = {
  readonly channelId: string
  /** As a message names it, such as "my chat with Ana" or "#general". */
  readonly name: string
  /** Into the application. */
  readonly link: string
  /** Proposed for a new project. */
  readonly projectName: string
  readonly serverName?: string
  /** Only some people see it. */
  readonly isPrivate?: boolean
}

/** What is lost or stopped with a project. */
export type ProjectDeletionCheck = {
  /** The project keeps code of its own. */
  readonly ownCode: boolean
  /** It has a repository on GitHub. */
  readonly github: boolean
  /** How many threads are working. */
  readonly working: number
}

/** A bot is made, or changed. */
export type BotSetup = {
  /** The channel for which it is. */
  readonly from: string
  /** The one that is changed. */
  readonly bot?: Named & { readonly prompt: string; readonly personality?: string; readonly face?: string }
}

type Named = { readonly id: string; readonly name: string }
type Nothing = Readonly<Record<never, never>>
type OfChannel = { readonly channelId: string }
type OfMember = { readonly member: Named }
type OfServer = { readonly serverId: string; readonly serverName: string }
type OfServerMember = OfMember & OfServer
/** As the lists of direct chats have them. */
type OfGroup = {
  readonly dm: {
    readonly id: string
    readonly user: Named
    readonly group: { readonly members: readonly Named[]; readonly named: boolean } | null
  }
}
/** What to do when it is done. */
type Then = { readonly then?: () => void }

type Requests = {
  readonly addServer: { readonly tab: 'create' | 'join' }
  readonly createCategory: Nothing
  readonly createChannel: { readonly category?: string; readonly type?: 'text' | 'voice' }
  readonly createProject: { readonly from?: ContinueSource }
  readonly newPost: Nothing
  readonly forumTags: Nothing
  readonly github: Nothing
  readonly renameChannel: OfChannel
  readonly channelTopic: OfChannel
  readonly channelAccess: OfChannel
  readonly channelSlowMode: OfChannel
  readonly channelCategory: OfChannel
  readonly deleteChannel: OfChannel & {
    readonly serverId: string
    readonly name: string
    readonly project: boolean
    readonly voice?: boolean
    /** Absent while nobody knows yet. */
    readonly held?: ProjectDeletionCheck | 'failed'
  }
  readonly newRoom: Nothing
  readonly messageBot: Nothing
  readonly addToGroup: OfGroup
  readonly renameGroup: OfGroup
  readonly leaveGroup: OfGroup
  /** The reason goes on: "To make a bot". */
  readonly claim: { readonly reason?: string } & Then
  readonly verify: { readonly email: string } & Then
  readonly addEmail: Nothing
  readonly guestSignIn: Nothing
  readonly invite: {
    readonly to: Named
    /** To choose from. */
    readonly servers?: readonly Named[]
    readonly fromDms?: boolean
    readonly code?: string
    readonly settings?: InviteOptions
    readonly error?: string
  }
  readonly deleteServer: OfServer
  readonly leave: OfServer
  readonly report: OfServerMember
  readonly ban: OfServerMember
  readonly remove: OfServerMember
  readonly resetCode: OfServerMember & { readonly code?: string }
  readonly removeEmoji: { readonly serverId: string; readonly emoji: Named }
  readonly removeBot: { readonly bot: Named }
  readonly setupBot: BotSetup
  /** The chat in which the bot was made, and when that was. */
  readonly savedSetup: { readonly dmId: string; readonly name: string; readonly at: number }
}
