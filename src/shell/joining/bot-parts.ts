import { emptyScreen } from '../routes/empty-screen.tsx'

// Parts of the bots' screens that a shared bot is shown with.

/** An account of the new owner's that the bot works with. */
export type ConnectorRow = {
  readonly name: string
  readonly url: string
  readonly status: 'ready' | 'needs_sign_in' | 'failed' | 'unknown'
  readonly error?: string
  readonly tools: readonly { readonly name: string; readonly description: string }[]
  readonly signedIn: boolean
  /** When it was last asked, in milliseconds. */
  readonly checked: number
}

export type ConnectorSource = {
  /** Nothing while they are read. */
  readonly items: readonly ConnectorRow[] | undefined
  readonly onConnect: (name: string) => Promise<void>
  readonly onCheck: (name: string) => Promise<void>
  readonly onDisconnect: (name: string) => Promise<void>
  readonly onRefresh: () => Promise<readonly ConnectorRow[]>
}

export const ConnectorList = emptyScreen<{
  readonly connectors: ConnectorSource
  readonly fixed: boolean
  readonly disabled: boolean
}>()

export const BotInviteForm = emptyScreen<{
  /** The bot's. */
  readonly name: string
  readonly onInvite: (emails: readonly string[]) => Promise<{ readonly sent: number; readonly skipped: number }>
}>()
