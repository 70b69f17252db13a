import { recordsSpec } from '#core/records-spec.ts'
import { ask } from './contract.ts'

const changes = ['asked', 'answered', 'withdrawn'] as const

export const askRecords = recordsSpec(ask, {
  records: {
    Ask: { key: 'id', version: 'updatedAt', reads: { get: { id: 'id' } }, upserts: changes },
  },
  commands: { answer: { answers: 'Ask' }, withdraw: { answers: 'Ask' } },
  views: { listForPlace: { events: [...changes, 'erased'], commands: ['ask', 'answer', 'withdraw'] } },
})
