import { recordsSpec } from '#core/records-spec.ts'
import { mirror } from './contract.ts'

export const mirrorRecords = recordsSpec(mirror, {
  records: {
    Mirror: {
      key: 'placeId',
      version: 'updatedAt',
      reads: { get: { placeId: 'placeId' } },
      upserts: ['linked', 'synced', 'moved'],
      removes: ['removed'],
    },
  },
  commands: {
    link: {},
    hasCode: {},
    sync: {},
    resume: {},
    unlink: {},
    lost: {},
    bringIn: {},
    overwrite: {},
    answer: {},
    working: {},
  },
  views: {
    get: {
      events: ['linked', 'synced', 'moved', 'removed'],
      commands: ['link', 'sync', 'resume', 'unlink', 'overwrite', 'answer', 'working'],
    },
  },
})
