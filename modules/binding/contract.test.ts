import { testContract } from '../testing/test-contract.ts'
import { binding } from './contract.ts'

const thing = { kind: 'k'.repeat(200), thingId: 't'.repeat(200), placeId: 'p'.repeat(200) }

testContract(binding, {
  attach: {
    takes: [thing],
    refuses: [
      { ...thing, kind: '' },
      { ...thing, thingId: 't'.repeat(201) },
    ],
  },
})
