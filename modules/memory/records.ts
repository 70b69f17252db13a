import { recordsSpec } from '#core/records-spec.ts'
import { memory } from './contract.ts'

const rows = { key: 'id', version: 'updatedAt', upserts: ['written'], removes: ['removed'] } as const

export const memoryRecords = recordsSpec(memory, {
  records: {
    Summary: { ...rows, reads: { list: { placeId: 'placeId' } } },
    Entry: { ...rows, reads: { read: { placeId: 'placeId', name: 'name' } } },
  },
  commands: {
    write: { answers: 'Entry' },
    remove: {
      removes: 'Summary',
      optimistic({ placeId, name }, { Summary, Entry }) {
        const key = `${placeId}:${name}`
        for (const entries of [Summary, Entry]) if (entries?.has(key)) entries.delete(key)
      },
    },
  },
  views: { list: { events: ['written', 'removed'], commands: ['write', 'remove'] } },
})
