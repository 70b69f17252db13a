import { createContext } from 'react'

/** Why bots don't work for the person here; nothing where they do. */
export const BotSilenceContext = createContext<string | undefined>(undefined)
