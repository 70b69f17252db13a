import { createContext } from 'react'

/** Starts linking a repository to the project, for those who may. */
export const LinkRepositoryContext = createContext<(() => void) | undefined>(undefined)
