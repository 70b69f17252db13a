import { testContract } from '../testing/test-contract.ts'
import { mirror } from './contract.ts'

const branch = { placeId: 'p', branch: 'b'.repeat(300) }

testContract(mirror, {
  overwrite: {
    takes: [{ ...branch, over: 'c'.repeat(100) }],
    refuses: [branch, { ...branch, over: 'c'.repeat(101) }, { placeId: 'p', branch: 'b'.repeat(301), over: 'c' }],
  },
  answer: { takes: [{ ...branch, choice: 'remove' }], refuses: [{ ...branch, choice: 'keep' }] },
})
