import { createContext } from 'react'
import type { AvatarMember } from '#src/people/avatars/avatar-member.ts'
import type { SessionFile } from '../session/session-items.ts'

/** Who works in the session. Without a value its replies don't show. */
export const SessionAuthorContext = createContext<AvatarMember | undefined>(undefined)

type FailedMessage = { readonly id: string; readonly text: string; readonly files: readonly SessionFile[] }

export type SessionRowActions = {
  readonly onCreateCard?: (message: { id: string; text: string; authorName: string }) => void
  /** Sends a message once more that didn't go through. */
  readonly onTryAgain?: (message: FailedMessage) => void
  /** Takes away one that didn't go through. */
  readonly onDrop?: (message: FailedMessage) => void
  /** The key of the row that somebody jumped to. */
  readonly highlightedKey?: string
  readonly highlightedFading?: boolean
}

export const SessionRowActionsContext = createContext<SessionRowActions>({})

type SessionLook = {
  readonly viewerId: string
  /** The row begins what one speaker says. */
  readonly first: boolean
}

/** With a value the rows are those of a conversation between two: compact, the viewer's own in bubbles. */
export const SessionLookContext = createContext<SessionLook | undefined>(undefined)
