import { recordsSpec } from '#core/records-spec.ts'
import { output } from './contract.ts'

const answersOutput = { answers: 'Output' } as const
const rereads = { events: ['updated'], commands: ['update', 'restore'] } as const

export const outputRecords = recordsSpec(output, {
  records: {
    Output: {
      key: 'id',
      version: 'updatedAt',
      reads: { get: { id: 'id', projectId: 'projectId' }, list: { projectId: 'projectId', threadId: 'threadId' } },
      pages: { list: 'id' },
      upserts: ['attached', 'updated'],
    },
  },
  commands: { attach: answersOutput, update: answersOutput, restore: answersOutput },
  views: { link: {}, read: rereads, revisions: rereads },
})
