import { createContext } from 'react'

/** Opens the making of a bot for a channel. The shell fills it in. */
export const BotSetupContext = createContext<(channelId: string) => void | Promise<void>>(() => {})
