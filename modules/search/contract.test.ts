import { testContract } from '../testing/test-contract.ts'
import { search } from './contract.ts'

const found = (fields: object) => ({ placeId: 'project:p', text: 't'.repeat(200), ...fields })

testContract(search, {
  search: {
    takes: [found({ limit: 25 })],
    refuses: [found({ limit: 26 }), found({ text: '' }), found({ text: 't'.repeat(201) }), found({ placeId: 'p' })],
  },
})
