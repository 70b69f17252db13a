import { newsOf, recordsSpec } from '#core/records-spec.ts'
import { account } from '../account/contract.ts'
import { inbox } from '../inbox/contract.ts'
import { readState } from './contract.ts'

const level = newsOf(account, ['notifyPrefUpdated'])

const marks = {
  events: ['read', 'unread'],
  commands: ['markRead', 'markUnread', 'setLevel', 'setPreferences'],
  // Muted places aren't listed, nor those that are gone; and whom the person blocks can't name them.
  others: [level, newsOf(inbox, ['removed']), newsOf(account, ['blocked', 'unblocked'])],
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
    level: { commands: ['setLevel'], others: [level] },
  },
})
