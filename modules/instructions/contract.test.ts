import { testContract } from '../testing/test-contract.ts'
import { instructions } from './contract.ts'

testContract(instructions, {
  create: {
    takes: [{ title: 't'.repeat(200), text: 'x'.repeat(100_000) }],
    refuses: [
      { title: 't'.repeat(201), text: 'x' },
      { title: 't', text: '' },
    ],
  },
  update: { takes: [{ id: 'i', position: -1 }], refuses: [{ position: 1 }] },
})
