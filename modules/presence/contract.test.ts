import { testContract } from '../testing/test-contract.ts'
import { presence } from './contract.ts'

const scopeId = 's'.repeat(120)
const cursor = { scopeId, connectionId: 'c', name: 'Ann', x: 0, y: 1 }
const anchor = { scopeId, botKey: 'b', name: 'Scout', target: 't'.repeat(120) }

testContract(presence, {
  heartbeat: {
    takes: [{ scopeId }, { scopeId, session: 's'.repeat(120) }],
    refuses: [{ scopeId: `${scopeId}s` }, { scopeId: '' }, { scopeId, session: 's'.repeat(121) }],
  },
  type: { takes: [{ scopeId, name: ` ${'n'.repeat(60)} ` }], refuses: [{ scopeId, name: 'n'.repeat(61) }] },
  moveCursor: {
    takes: [cursor],
    refuses: [
      { ...cursor, x: -0.1 },
      { ...cursor, y: 1.1 },
    ],
  },
  setAnchor: {
    takes: [anchor, { ...anchor, ttlMs: 1 }],
    refuses: [
      { ...anchor, target: 't'.repeat(121) },
      { ...anchor, ttlMs: 0 },
    ],
  },
})
