import { testContract } from '../testing/test-contract.ts'
import { capability } from './contract.ts'
import { ownerRelations } from './relations.ts'

const scopeId = 'server:s'
const grant = { scopeId, object: 'server:s', relation: 'can_ban', subject: 'server:s#member' }
const asked = (relations: readonly string[]) => ({ scopeId, actorId: 'a', object: 'server:s', relations })

testContract(capability, {
  grant: {
    takes: [grant, { ...grant, subject: 'user:a', context: { monthlyLimitMicros: 0 } }, { ...grant, context: null }],
    refuses: [
      { ...grant, object: 'server' },
      { ...grant, object: 'Server:s' },
      { ...grant, object: 'server:s#member' },
      { ...grant, relation: 'can-ban' },
      { ...grant, subject: 'server:s#member#admin' },
      { ...grant, context: { monthlyLimitMicros: 0.5 } },
    ],
  },
  revokeBatch: { takes: [{ scopeId }], refuses: [{ scopeId, objects: Array(501).fill('server:s') }] },
  checkMany: { takes: [asked(ownerRelations)], refuses: [asked([]), asked(Array(65).fill('can_ban'))] },
})
