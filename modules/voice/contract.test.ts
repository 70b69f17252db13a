import { testContract } from '../testing/test-contract.ts'
import { voice } from './contract.ts'

const joined = (fields: object) => ({ scopeId: 'server:s', roomId: 'r', sessionId: 's', ...fields })

testContract(voice, {
  join: {
    takes: [joined({ sessionId: 's'.repeat(160), name: ` ${'n'.repeat(80)} ` })],
    refuses: [
      joined({ sessionId: 's'.repeat(161) }),
      joined({ name: 'n'.repeat(81) }),
      joined({ tracks: { mic: '' } }),
    ],
  },
  usage: { refuses: [{ scopeId: 'server:s', capHours: 0 }] },
})
