import { newsOf, recordsSpec } from '#core/records-spec.ts'
import { capability } from '../capability/contract.ts'
import { inbox } from './contract.ts'

const changes = {
  events: ['opened', 'cleared', 'clearedAll', 'removed'],
  commands: ['clear', 'clearAll'],
  others: [newsOf(capability, ['rightsChanged'])], // what lies in places that aren't seen isn't listed
} as const

export const inboxRecords = recordsSpec(inbox, {
  records: { Item: { key: 'key', version: 'at', reads: {}, upserts: ['opened', 'cleared'] } },
  commands: {
    clear: {
      answers: 'Item',
      optimistic: ({ key }, { Item }) => Item?.update(key, item => void (item.state = 'cleared')),
    },
    clearAll: {},
  },
  views: { mine: changes, count: changes },
})
