import type { Module } from '../server/handlers.ts'
import { askModule } from './ask.ts'
import { backgroundMessageModule } from './background-message.ts'
import { botChatModule } from './bot-chat.ts'
import { connectorModule } from './connector.ts'
import { modelModule } from './model.ts'
import { screenModule } from './screen.ts'
import { searchModule } from './search.ts'
import { voiceModule } from './voice.ts'
import { walletModule } from './wallet.ts'

/** Bots and conversation. */
export const talkModules: readonly Module[] = [
  askModule,
  backgroundMessageModule,
  botChatModule,
  connectorModule,
  modelModule,
  screenModule,
  searchModule,
  voiceModule,
  walletModule,
]
