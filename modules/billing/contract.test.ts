import { testContract } from '../testing/test-contract.ts'
import { billing } from './contract.ts'

const buying = (dollars: number) => ({
  userId: 'a',
  amountMicros: dollars * 1_000_000,
  returnUrl: 'https://app.example/plan/return',
})
const topUp = { userId: 'a', enabled: true, thresholdMicros: 0, amountMicros: 10_000_000_000, monthlyLimitMicros: 0 }

testContract(billing, {
  buyCredits: {
    takes: [buying(20), buying(500)],
    refuses: [buying(10), buying(30), buying(520), { ...buying(20), returnUrl: '/plan/return' }],
  },
  setAutoTopUp: { takes: [topUp], refuses: [{ ...topUp, amountMicros: 10_000_000_001 }] },
  listChargeChecks: { takes: [{}, { days: 60 }], refuses: [{ days: 0 }, { days: 61 }, { day: '2026-1-05' }] },
})
