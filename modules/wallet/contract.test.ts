import { testContract } from '../testing/test-contract.ts'
import { wallet } from './contract.ts'

testContract(wallet, {
  project: { takes: [{ projectId: 'p', limit: 100 }], refuses: [{ projectId: 'p', limit: 101 }, { projectId: '' }] },
})
