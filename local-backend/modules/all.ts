import type { Module } from '../server/handlers.ts'
import { accountModule } from './account.ts'
import { boardModules } from './board-modules.ts'
import { botModule } from './bot.ts'
import { capabilityModule } from './capability.ts'
import { cardModule } from './card.ts'
import { channelModule } from './channel.ts'
import { codeModules } from './code-modules.ts'
import { computerModule } from './computer.ts'
import { directChatModule } from './direct-chat.ts'
import { inboxModule } from './inbox.ts'
import { memberModule } from './member.ts'
import { messageModule } from './message.ts'
import { moderationModule } from './moderation.ts'
import { presenceModule } from './presence.ts'
import { projectModule } from './project.ts'
import { readStateModule } from './read-state.ts'
import { serverModule } from './server.ts'
import { talkModules } from './talk-modules.ts'

/** Every module that this backend answers. */
export const modules: readonly Module[] = [
  accountModule,
  botModule,
  capabilityModule,
  cardModule,
  channelModule,
  computerModule,
  directChatModule,
  inboxModule,
  memberModule,
  messageModule,
  moderationModule,
  presenceModule,
  projectModule,
  readStateModule,
  serverModule,
  ...talkModules,
  ...codeModules,
  ...boardModules,
]
