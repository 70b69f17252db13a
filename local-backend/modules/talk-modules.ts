import type { Module } from '../server/handlers.ts'
import { askModule } from './ask.ts'
import { botChatModule } from './bot-chat.ts'
import { voiceModule } from './voice.ts'

/** Bots and conversation. */
export const talkModules: readonly Module[] = [askModule, botChatModule, voiceModule]
