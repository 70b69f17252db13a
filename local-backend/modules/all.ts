import type { Module } from '../server/handlers.ts'
import { accountModule } from './account.ts'
import { channelModule } from './channel.ts'
import { computerModule } from './computer.ts'
import { directChatModule } from './direct-chat.ts'
import { inboxModule } from './inbox.ts'
import { memberModule } from './member.ts'
import { messageModule } from './message.ts'
import { moderationModule } from './moderation.ts'
import { presenceModule } from './presence.ts'
import { readStateModule } from './read-state.ts'
import { serverModule } from './server.ts'

/** Every module that this backend answers. */
export const modules: readonly Module[] = [
  accountModule,
  channelModule,
  computerModule,
  directChatModule,
  inboxModule,
  memberModule,
  messageModule,
  moderationModule,
  presenceModule,
  readStateModule,
  serverModule,
]
