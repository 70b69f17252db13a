import { createContext } from 'react'
import type { ChatNativeBot } from '#src/places/directory/chat-bot.ts'

type OpenSetup = (
  channelId: string,
  /** To change it; without one a new bot is made. */
  bot?: Pick<ChatNativeBot, 'id' | 'name' | 'prompt' | 'personality' | 'face'>,
) => void | Promise<void>

/** Opens the making of a bot for a channel, or its changing. The shell fills it in. */
export const BotSetupContext = createContext<OpenSetup>(() => {})
