import { createContext, useContext } from 'react'

/** One of a server's own emoji. Messages write it as `:name:`. */
export type CustomEmojiEntry = {
  readonly id: string
  readonly name: string
  readonly url: string
  /** Earlier names, which older messages still use. */
  readonly former?: readonly string[]
}

/** The current server's own emoji; none outside of a server. */
export const customEmojiContext = createContext<readonly CustomEmojiEntry[]>([])

export const useCustomEmoji = () => useContext(customEmojiContext)
