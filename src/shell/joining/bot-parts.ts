import { emptyScreen } from '../routes/empty-screen.tsx'

// Parts of the bots' screens that a shared bot is shown with.

export const BotInviteForm = emptyScreen<{
  /** The bot's. */
  readonly name: string
  readonly onInvite: (emails: readonly string[]) => Promise<{ readonly sent: number; readonly skipped: number }>
}>()
