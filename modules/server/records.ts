import { newsOf, recordsSpec } from '#core/records-spec.ts'
import { member } from '../member/contract.ts'
import { server } from './contract.ts'

const changes = [
  'rename',
  'setMark',
  'setImage',
  'archive',
  'setVisibility',
  'setDescription',
  'setRules',
  'askListing',
  'setEmailDomain',
  'offerOwnership',
  'withdrawOwnership',
  'answerOwnership',
] as const
const answersServer = { answers: 'Server' } as const

export const serverRecords = recordsSpec(server, {
  records: {
    Server: { key: 'id', version: 'updatedAt', reads: { get: { id: 'id' } }, upserts: ['created', 'changed'] },
  },
  commands: {
    create: answersServer,
    rename: answersServer,
    setMark: answersServer,
    setImage: answersServer,
    archive: answersServer,
    setVisibility: answersServer,
    setDescription: answersServer,
    setRules: answersServer,
    askListing: answersServer,
    setEmailDomain: answersServer,
    offerOwnership: answersServer,
    withdrawOwnership: answersServer,
    answerOwnership: answersServer,
    createEmoji: {},
    renameEmoji: {},
    removeEmoji: {},
    exportAuditLog: {},
  },
  views: {
    get: { events: ['changed'], commands: changes },
    mine: {
      pages: 'next',
      followsRows: true,
      events: ['created', 'changed'],
      commands: ['create', 'rename', 'setMark', 'setImage', 'archive'],
      others: [newsOf(member, ['joined', 'left', 'removed'], { memberId: 'userId' })],
    },
    directory: { commands: ['askListing', 'setVisibility'] },
    listEmoji: {
      events: ['emojiChanged', 'emojiRemoved'],
      commands: ['createEmoji', 'renameEmoji', 'removeEmoji'],
      topicFields: { serverId: 'id' },
    },
    auditLog: { events: ['auditAppended'], commands: ['exportAuditLog'], topicFields: { serverId: 'id' } },
  },
})
