import { recordsSpec } from '#core/records-spec.ts'
import { billing } from './contract.ts'

export const billingRecords = recordsSpec(billing, {
  records: {},
  commands: {
    checkout: {},
    portal: {},
    buyCredits: {},
    setAutoTopUp: {},
    moveCredits: {},
    seatCheckout: {},
    setSeats: {},
  },
  views: {
    planStatus: {
      events: ['eventTaken', 'usageReported'],
      commands: ['checkout', 'portal', 'buyCredits', 'setAutoTopUp'],
      topicFields: { person: 'userId', payer: 'userId' },
    },
    walletStatus: {
      events: ['creditsMoved', 'seatsUpdated', 'eventTaken'],
      commands: ['buyCredits', 'setAutoTopUp', 'moveCredits', 'seatCheckout', 'setSeats'],
      topicFields: { person: 'userId', payer: 'walletId' },
    },
  },
})
