import { testContract } from '../testing/test-contract.ts'
import { directChat } from './contract.ts'

const id = 'chat-1'

testContract(directChat, {
  open: { refuses: [{}, { members: [{ id: 'a-1', kind: 'thread' }] }] },
  rename: {
    takes: [
      { id, name: null },
      { id, name: 'n'.repeat(100) },
    ],
    refuses: [{ id, name: 'n'.repeat(101) }, { id }],
  },
  setMark: {
    takes: [{ id, mark: null }],
    refuses: [
      { id, mark: ' ' },
      { id, mark: 'm'.repeat(101) },
    ],
  },
  mine: { takes: [{}, { limit: 100 }], refuses: [{ limit: 101 }] },
})
