import { testContract } from '../testing/test-contract.ts'
import { web } from './contract.ts'

testContract(web, {
  search: {
    takes: [{ query: 'q'.repeat(400), limit: 10 }],
    refuses: [{ query: '' }, { query: 'q'.repeat(401) }, { query: 'q', limit: 0 }, { query: 'q', limit: 11 }],
  },
  fetch: { refuses: [{ url: 'u'.repeat(2001) }] },
})
