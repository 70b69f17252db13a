import type { Module } from '../server/handlers.ts'
import { askModule } from './ask.ts'
import { botChatModule } from './bot-chat.ts'

/** Bots and conversation. */
export const talkModules: readonly Module[] = [askModule, botChatModule]
