import { testContract } from '../testing/test-contract.ts'
import { server } from './contract.ts'

const id = 's-1'

testContract(server, {
  create: {
    takes: [{ name: 'n'.repeat(100), mark: {}, clientKey: 'k'.repeat(100) }],
    refuses: [{ name: 'n'.repeat(101), clientKey: 'k' }, { name: 'n' }, { name: 'n', clientKey: 'k'.repeat(101) }],
  },
  setMark: { takes: [{ id, mark: null }], refuses: [{ id, mark: { icon: 'i'.repeat(41) } }] },
  setImage: { takes: [{ id, which: 'banner', key: null }], refuses: [{ id, which: 'icon', key: 'k'.repeat(201) }] },
  setDescription: { takes: [{ id, description: '' }], refuses: [{ id, description: 'd'.repeat(301) }] },
  setRules: { takes: [{ id, rules: 'r'.repeat(2000) }], refuses: [{ id, rules: 'r'.repeat(2001) }] },
  setEmailDomain: { refuses: [{ id, domain: 'd'.repeat(254), on: true }] },
  close: {
    takes: [{ id, reason: 'r'.repeat(1000) }],
    refuses: [
      { id, reason: 'r'.repeat(1001) },
      { id, reason: ' ' },
    ],
  },
  // What the backend refuses in words has to reach it.
  createEmoji: { takes: [{ id, name: 'not ok!', key: 'k' }], refuses: [{ id, name: 'n'.repeat(101), key: 'k' }] },
  appendAudit: {
    takes: [{ id, kind: 'email_domain', detail: { on: true, seats: 3, name: '' } }],
    refuses: [
      { id, kind: 'emoji' },
      { id, kind: 'role', detail: { roles: [] } },
    ],
  },
  exportAuditLog: { takes: [{ id, limit: 5000 }], refuses: [{ id, limit: 5001 }] },
  auditLog: { takes: [{ id, kind: 'role', limit: 100 }], refuses: [{ id, limit: 101 }] },
  directory: { takes: [{ search: '' }], refuses: [{ search: 's'.repeat(101) }] },
})
