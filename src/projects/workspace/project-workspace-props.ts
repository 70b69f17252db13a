import type { ComponentProps, ComponentType, ReactNode } from 'react'
import type { PlaceMark } from '#src/places/marks/place-mark.ts'
import type { ProjectSplit } from '../layout/project-split.tsx'

export type ProjectWorkspaceProps = {
  /** The project's id is its channel's. */
  readonly groupId: string
  readonly name: string
  /** The channel's topic, until the project tells its goal. */
  readonly purpose?: string
  readonly serverId?: string
  readonly viewerId?: string
  readonly canManageServer?: boolean
  readonly canCreateProjects?: boolean
  /** The people who can take over work. */
  readonly humanAssignees?: readonly ProjectPerson[]
  /** Absent where projects can't be archived. */
  readonly archived?: boolean
  readonly mark?: PlaceMark
  readonly onMark?: (mark: PlaceMark | undefined) => void
  readonly onRename?: (name: string) => Promise<void>
  readonly onDelete?: () => void
  /** At the two ends of the chat's header. */
  readonly leading?: ReactNode
  readonly trailing?: ReactNode
  /** The message that a card was made from, in another place. */
  readonly sourcePlaceName?: (placeId: string) => string | undefined
  readonly onOpenSourceMessage?: (source: MessageSource) => void
  /** How the chat and the work share the width. */
  readonly split?: Pick<ComponentProps<typeof ProjectSplit>, 'share' | 'onShare' | 'isFollowing'>
  /** The designer of the project's infrastructure, where there is one. */
  readonly Infrastructure?: InfrastructurePane
  /** Shows what is left in a wallet, such as `project:p-1`. */
  readonly Wallet?: ComponentType<{ readonly walletId: string }>
}

export type ProjectPerson = { readonly id: string; readonly name: string; readonly kind: 'human' }
export type MessageSource = { readonly placeId: string; readonly messageId: string }

export type InfrastructurePane = ComponentType<{
  readonly groupId: string
  readonly viewerId?: string
  readonly name: string
  /** It shows. */
  readonly active: boolean
  /** The project has the whole width. */
  readonly focused: boolean
  readonly canRunWork: boolean
  readonly paused: boolean
  /** Goes on in the project's chat. */
  readonly onDiscuss: () => void
}>
