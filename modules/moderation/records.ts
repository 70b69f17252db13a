import { recordsSpec } from '#core/records-spec.ts'
import { moderation } from './contract.ts'

export const moderationRecords = recordsSpec(moderation, {
  records: {},
  commands: { reportMessage: {}, reportPerson: {}, resolveReport: {} },
  views: {
    listReports: {
      pages: 'next',
      events: ['reportOpened', 'reportResolved'],
      commands: ['reportMessage', 'reportPerson', 'resolveReport'],
    },
  },
})
