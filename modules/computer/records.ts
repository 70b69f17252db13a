import { recordsSpec } from '#core/records-spec.ts'
import { computer } from './contract.ts'

export const computerRecords = recordsSpec(computer, {
  records: {
    Here: { key: 'id', version: 'updatedAt', reads: { get: { deviceId: 'id' } }, upserts: ['connected', 'changed'] },
  },
  commands: { runHere: { answers: 'Here' }, allow: { answers: 'Here' }, forget: { answers: 'Here' } },
  views: {
    list: {
      events: ['connected', 'changed'],
      commands: ['runHere', 'allow', 'forget'],
      topicFields: { ownerId: 'userId' },
    },
  },
})
