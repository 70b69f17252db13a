import { testContract } from '../testing/test-contract.ts'
import { trigger } from './contract.ts'

const repeats = (repeat: object) => ({
  placeId: 'p',
  kind: 'schedule',
  what: ` ${'w'.repeat(4000)} `,
  repeat: { every: 'minutes', time: '23:59', timeZone: 'UTC', ...repeat },
})

testContract(trigger, {
  create: {
    takes: [repeats({ intervalMinutes: 5 }), repeats({ intervalMinutes: 720, weekday: 6 })],
    refuses: [
      repeats({ time: '24:00' }),
      repeats({ time: '9:00' }),
      repeats({ intervalMinutes: 4 }),
      repeats({ intervalMinutes: 721 }),
      { ...repeats({}), what: 'w'.repeat(4001) },
    ],
  },
  listForPlace: {
    takes: [{ placeId: 'p', limit: 200 }],
    refuses: [
      { placeId: 'p', limit: 0 },
      { placeId: 'p', limit: 201 },
    ],
  },
})
