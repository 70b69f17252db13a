import { emptyScreen } from '../routes/empty-screen.tsx'
import { lateScreen } from '#design/states/late-screen.tsx'

// Dialogs of the screens, with what the shell hands them.

type Closing = { readonly onClose: () => void }

export const NewForumPostDialog = lateScreen(
  async () => (await import('#src/channels/forum/new-forum-post-dialog.tsx')).NewForumPostDialog,
)
export const ForumTagsDialog = lateScreen(
  async () => (await import('#src/channels/forum/forum-tags-dialog.tsx')).ForumTagsDialog,
)
export const GitHubConnectionDialog = emptyScreen<Closing & { readonly serverId: string; readonly viewerId: string }>()

/** Reads the rest from `useWorkspace()`. */
export const QuickSwitcher = lateScreen(
  async () => (await import('../switcher/workspace-switcher.tsx')).WorkspaceSwitcher,
)
