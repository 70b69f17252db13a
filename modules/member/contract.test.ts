import { testContract } from '../testing/test-contract.ts'
import { member } from './contract.ts'

const serverId = 's-1'
const one = { serverId, memberId: 'a-1' }

testContract(member, {
  add: { takes: [{ ...one, kind: 'bot', name: 'n'.repeat(100) }], refuses: [{ ...one, kind: 'bot', name: '' }] },
  join: { takes: [{ serverId }], refuses: [{ serverId, name: 'n'.repeat(101) }] },
  list: { refuses: [{ serverId, limit: 101 }] },
  setRole: { refuses: [{ ...one, role: 'owner', on: true }] },
  timeout: {
    takes: [{ ...one, minutes: 40_320 }],
    refuses: [
      { ...one, minutes: 40_321 },
      { ...one, minutes: -1 },
    ],
  },
  pauseJoins: {
    takes: [
      { serverId, hours: null },
      { serverId, hours: 0 },
    ],
    refuses: [{ serverId, hours: 2 }, { serverId }],
  },
  makeInvite: {
    takes: [{ serverId }, { serverId, hours: null }, { serverId, hours: 720, maxUses: 100 }],
    refuses: [
      { serverId, hours: 0 },
      { serverId, hours: 721 },
      { serverId, maxUses: 0 },
      { serverId, maxUses: 101 },
    ],
  },
  ban: { takes: [{ ...one, reason: ' ' }], refuses: [{ ...one, reason: 'r'.repeat(301) }] },
})
