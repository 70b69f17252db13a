import { createContext, type ReactNode } from 'react'
import type { RowMessage } from './row-message.ts'

/** Gives the card that opens at an author's name, if there is one. */
export const AuthorCardContext = createContext<((message: RowMessage) => ReactNode) | undefined>(undefined)

/** Whether the pointer is on the row. */
export const NearContext = createContext(true)

type SavedRequests = {
  /** The signed-in person's id. */
  readonly me: string
  readonly open: (setupChatId: string, botName: string, at: number) => void
}

/** Opens what a bot was asked for when it was set up. */
export const SavedRequestContext = createContext<SavedRequests | undefined>(undefined)
