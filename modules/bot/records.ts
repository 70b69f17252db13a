import { recordsSpec } from '#core/records-spec.ts'
import { bot } from './contract.ts'

const answersBot = { answers: 'Bot' } as const

const lists = {
  pages: 'next',
  events: ['created', 'updated', 'joined', 'left', 'removed'],
  commands: ['create', 'update', 'join', 'leave', 'pause', 'remove', 'installTemplate'],
  topicFields: { makerId: 'userId' },
} as const

export const botRecords = recordsSpec(bot, {
  records: {
    Bot: {
      key: 'id',
      version: 'updatedAt',
      reads: { get: { id: 'id' } },
      upserts: ['created', 'updated'],
      removes: ['removed'],
    },
  },
  commands: {
    create: answersBot,
    update: answersBot,
    join: answersBot,
    leave: answersBot,
    pause: answersBot,
    installTemplate: answersBot,
    remove: { removes: 'Bot' },
    shareTemplate: {},
    reserveInvites: {},
  },
  views: {
    get: {
      events: ['updated', 'removed'],
      commands: ['update', 'join', 'leave', 'pause', 'remove'],
      topicFields: lists.topicFields,
    },
    list: lists,
    listInPlace: lists,
    getTemplate: {},
    listDecisions: { events: ['decisionRecorded'] },
  },
})
