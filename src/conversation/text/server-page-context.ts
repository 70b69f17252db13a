import { createContext } from 'react'

/** Opens a page of the current server by its name: `members`, `bots`, `invite` or `server-settings`. */
export const ServerPageContext = createContext<((page: string) => void) | undefined>(undefined)
