import { recordsSpec } from '#core/records-spec.ts'
import { account } from './contract.ts'

export const accountRecords = recordsSpec(account, {
  records: {
    Account: {
      key: 'id',
      version: 'updatedAt',
      reads: { get: { id: 'id' } },
      upserts: ['upserted', 'profileUpdated', 'claimed', 'verified', 'banUpdated'],
    },
  },
  commands: { setProfile: {}, block: {}, unblock: {}, setNotifyPref: {} },
  views: {
    get: {
      events: ['upserted', 'profileUpdated', 'claimed', 'verified', 'banUpdated'],
      commands: ['setProfile'],
    },
    lookup: { events: ['upserted', 'profileUpdated'], commands: ['setProfile'] },
    listBlocked: { events: ['blocked', 'unblocked'], commands: ['block', 'unblock'] },
    getNotifyPrefs: { events: ['notifyPrefUpdated'], commands: ['setNotifyPref'] },
  },
})
