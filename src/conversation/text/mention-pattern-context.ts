import { createContext } from 'react'

/** Matches an `@` and a name that can be mentioned here, with the flags g, i and u. Without a value nothing is a mention. */
export const mentionPatternContext = createContext<RegExp | undefined>(undefined)
