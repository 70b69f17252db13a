import { newsOf, recordsSpec } from '#core/records-spec.ts'
import { account } from '../account/contract.ts'
import { readState } from './contract.ts'

const marks = {
  events: ['read', 'unread'],
  commands: ['markRead', 'markUnread', 'setLevel', 'setPreferences'],
  others: [newsOf(account, ['notifyPrefUpdated'])], // what is muted isn't listed
} as const

/** Marks and counts are read through views, which follow the viewer's own marks. */
export const readStateRecords = recordsSpec(readState, {
  records: {},
  commands: { markRead: {}, markUnread: {}, setLevel: {}, setPreferences: {} },
  views: {
    mine: { ...marks, pages: 'next' },
    notices: {
      ...marks,
      // A person who doesn't want to be disturbed gets none.
      others: [...marks.others, newsOf(account, ['profileUpdated'], { id: 'userId' })],
    },
    level: { commands: ['setLevel'], others: marks.others },
  },
})
