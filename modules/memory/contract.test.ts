import { testContract } from '../testing/test-contract.ts'
import { memory } from './contract.ts'

const entry = { placeId: 'p', name: 'n', description: '', type: 'reference', text: '' }

testContract(memory, {
  write: {
    takes: [entry],
    refuses: [
      { ...entry, name: '' },
      { ...entry, type: 'thread' },
    ],
  },
  search: {
    takes: [{ placeId: 'p', query: 'q', limit: 50 }],
    refuses: [
      { placeId: 'p', query: ' ' },
      { placeId: 'p', query: 'q', limit: 51 },
    ],
  },
})
