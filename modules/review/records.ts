import { recordsSpec } from '#core/records-spec.ts'
import { review } from './contract.ts'

export const roundsRecords = recordsSpec(review, {
  records: { Round: { key: 'id', version: 'reportedAt', reads: {}, upserts: ['reported'] } },
  views: { get: { events: ['begun', 'reported'] } },
})
