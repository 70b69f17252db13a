import { testContract } from '../testing/test-contract.ts'
import { file } from './contract.ts'

const one = { placeId: 'p', id: 'f' }
const begun = { placeId: 'p', name: 'n'.repeat(200), contentType: 't'.repeat(200), size: 0 }

testContract(file, {
  begin: {
    takes: [begun],
    refuses: [
      { ...begun, name: ' ' },
      { ...begun, size: -1 },
      { ...begun, size: 0.5 },
    ],
  },
  list: { takes: [{ placeId: 'p', limit: 200 }], refuses: [{ placeId: 'p', limit: 201 }] },
  read: { takes: [{ ...one, limit: 64_000 }], refuses: [{ ...one, limit: 64_001 }] },
  search: {
    refuses: [
      { placeId: 'p', query: ' ' },
      { placeId: 'p', query: 'a', limit: 51 },
    ],
  },
})
