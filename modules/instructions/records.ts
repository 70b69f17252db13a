import { recordsSpec } from '#core/records-spec.ts'
import { instructions } from './contract.ts'

const rereads = { events: ['created', 'updated', 'removed'], commands: ['create', 'update', 'remove'] } as const

export const instructionsRecords = recordsSpec(instructions, {
  records: {
    Instruction: {
      key: 'id',
      version: 'updatedAt',
      reads: { get: { id: 'id' } },
      upserts: ['created', 'updated'],
      removes: ['removed'],
    },
  },
  commands: {
    create: { answers: 'Instruction' },
    update: { answers: 'Instruction' },
    remove: { removes: 'Instruction' },
  },
  views: { get: rereads, list: { ...rereads, topicFields: { createdBy: 'userId' } } },
})
