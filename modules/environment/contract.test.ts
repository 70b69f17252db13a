import { testContract } from '../testing/test-contract.ts'
import { environment } from './contract.ts'

const one = { placeId: 'p', id: 'e' }
const secret = { ...one, name: 'n', hosts: Array(32).fill('h'), header: 'h', prefix: '', value: 'v'.repeat(4000) }

testContract(environment, {
  create: {
    takes: [{ placeId: 'p', name: ` ${'n'.repeat(200)} `, setup: 's'.repeat(50_000) }],
    refuses: [{ placeId: 'p' }, { placeId: 'p', name: 'n', setup: 's'.repeat(50_001) }],
  },
  update: {
    takes: [
      { ...one, patch: { allow: null } },
      { ...one, patch: { allow: [] } },
    ],
    refuses: [{ ...one, patch: { name: ' ' } }],
  },
  addSecret: {
    takes: [secret],
    refuses: [
      { ...secret, hosts: Array(33).fill('h') },
      { ...secret, hosts: [] },
      { ...secret, value: 'v'.repeat(4001) },
    ],
  },
})
