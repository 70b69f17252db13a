import { testContract } from '../testing/test-contract.ts'
import { scratchpad } from './contract.ts'

const written = (fields: object) => ({ placeId: 'p', key: 'k'.repeat(200), text: '', ...fields })

testContract(scratchpad, {
  write: {
    takes: [written({}), written({ ttlMs: 604_800_000, text: 't'.repeat(128_000) })],
    refuses: [
      written({ ttlMs: 604_800_001 }),
      written({ ttlMs: 0 }),
      written({ text: 't'.repeat(128_001) }),
      written({ key: ' ' }),
    ],
  },
})
