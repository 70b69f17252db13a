import { createContext } from 'react'

/** Why bots don't work for the person here; nothing where they do. */
export const BotSilenceContext = createContext<string | undefined>(undefined)
/** Why the person can bring no bots to the place that is open. */
export const NoBotsContext = createContext<string | undefined>(undefined)
