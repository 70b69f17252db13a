import { recordsSpec } from '#core/records-spec.ts'
import { change } from './contract.ts'

const changed = ['landed', 'triaged', 'guideWritten', 'verified', 'incidentUpdated', 'reverted'] as const

export const changeRecords = recordsSpec(change, {
  records: {
    Change: {
      key: 'id',
      version: 'updatedAt',
      reads: { get: { id: 'id' } },
      upserts: [...changed, 'snapshot'],
      removes: ['erased'],
    },
  },
  commands: { land: {}, revert: {}, erase: {} },
  views: {
    get: { events: [...changed, 'erased'], commands: ['revert', 'erase'] },
    listForPlace: { events: [...changed, 'erased'], commands: ['land', 'revert', 'erase'] },
  },
})
