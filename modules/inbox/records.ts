import { newsOf, recordsSpec } from '#core/records-spec.ts'
import { account } from '../account/contract.ts'
import { inbox } from './contract.ts'

const changes = {
  events: ['opened', 'cleared', 'clearedAll', 'removed'],
  commands: ['clear', 'clearAll'],
  others: [newsOf(account, ['blocked', 'unblocked'])], // mentions by whom the person blocks aren't listed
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
