import { recordsSpec } from '#core/records-spec.ts'
import { readState } from './contract.ts'

/** Marks and counts are read through views, which follow the viewer's own marks. */
export const readStateRecords = recordsSpec(readState, {
  records: {},
  commands: { markRead: {}, markUnread: {}, setLevel: {}, setPreferences: {} },
  views: {
    mine: { events: ['read', 'unread'], commands: ['markRead', 'markUnread', 'setLevel', 'setPreferences'] },
    notices: { events: ['read', 'unread'], commands: ['markRead', 'markUnread', 'setLevel', 'setPreferences'] },
    level: { commands: ['setLevel'] },
  },
})
