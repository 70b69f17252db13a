import { emptyScreen } from '../routes/empty-screen.tsx'
import { lateScreen } from '../routes/late-screen.tsx'

// Dialogs of the screens, with what the shell hands them.

type Closing = { readonly onClose: () => void }

export const NewForumPostDialog = emptyScreen<
  Closing & {
    readonly forum: string
    readonly tags: readonly string[]
    readonly maxTags: number
    readonly maxTitle: number
    readonly maxText: number
    readonly onSubmit: (post: {
      readonly title: string
      readonly text: string
      readonly tags: readonly string[]
    }) => Promise<unknown>
  }
>()

export const ForumTagsDialog = emptyScreen<
  Closing & {
    readonly tags: readonly string[]
    readonly max: number
    readonly maxLength: number
    readonly onSave: (tags: readonly string[]) => Promise<unknown>
  }
>()

export const GitHubConnectionDialog = emptyScreen<Closing & { readonly serverId: string; readonly viewerId: string }>()

/** Reads the rest from `useWorkspace()`. */
export const QuickSwitcher = lateScreen(
  async () => (await import('../switcher/workspace-switcher.tsx')).WorkspaceSwitcher,
)
