import { recordsSpec } from '#core/records-spec.ts'
import { billing } from './contract.ts'

/** Few of these events reach a page, so its views are also read again after its own commands. */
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
    },
    walletStatus: {
      events: ['creditsMoved', 'seatsUpdated', 'eventTaken'],
      commands: ['buyCredits', 'setAutoTopUp', 'moveCredits', 'seatCheckout', 'setSeats'],
    },
  },
})
