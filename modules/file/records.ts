import { recordsSpec } from '#core/records-spec.ts'
import { file } from './contract.ts'

export const fileRecords = recordsSpec(file, {
  records: {
    File: {
      key: 'id',
      version: 'createdAt',
      reads: { get: { placeId: 'placeId', id: 'id' } },
      upserts: ['added'],
      removes: ['removed'],
    },
  },
  commands: {
    begin: {},
    complete: { answers: 'File' },
    link: {},
    read: {},
    search: {},
    remove: { removes: 'File' },
  },
  views: { list: { events: ['added', 'removed', 'allRemoved'], commands: ['complete', 'remove'] } },
})
