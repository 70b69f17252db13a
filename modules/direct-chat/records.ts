import { recordsSpec } from '#core/records-spec.ts'
import { directChat } from './contract.ts'

const answersChat = { answers: 'DirectChat' } as const

export const directChatRecords = recordsSpec(directChat, {
  records: {
    DirectChat: { key: 'id', version: 'updatedAt', reads: { get: { id: 'id' } }, upserts: ['opened', 'changed'] },
  },
  commands: {
    open: answersChat,
    addMember: answersChat,
    addBot: answersChat,
    removeMember: answersChat,
    rename: answersChat,
    setMark: answersChat,
    archive: answersChat,
  },
  views: {
    mine: {
      pages: 'next',
      followsRows: true,
      events: ['opened', 'changed', 'joined', 'left'],
      commands: ['open', 'addMember', 'addBot', 'removeMember', 'rename', 'setMark', 'archive'],
      topicFields: { memberId: 'userId' },
    },
  },
})
