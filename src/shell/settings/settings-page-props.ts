import type { ServerView } from '#src/places/directory/use-server-view.ts'
import type { WorkspaceState } from '../workspace/workspace-state.ts'

/** What every page of the settings gets. */
export type UserPageProps = { readonly workspace: WorkspaceState }

export type ServerPageProps = UserPageProps & {
  readonly server: ServerView
  /** The member or the bot whose own view is open. */
  readonly picked?: string
  /** Without an id the list is back. */
  readonly onPick: (id?: string) => void
}
