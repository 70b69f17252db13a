import { newsOf, recordsSpec } from '#core/records-spec.ts'
import { member } from '../member/contract.ts'
import { capability } from './contract.ts'

const serverIdOf = (scopeId: unknown) => /^server:(.+)$/s.exec(String(scopeId))?.[1]

const rights = {
  events: ['granted', 'revoked', 'batchRevoked', 'presetApplied'],
  commands: ['grant', 'revoke', 'applyPreset'],
  // A role holds rights too.
  others: [newsOf(member, ['roleChanged'], { serverId: ({ scopeId }) => serverIdOf(scopeId) })],
} as const

export const capabilityRecords = recordsSpec(capability, {
  records: {},
  commands: { grant: {}, revoke: {}, applyPreset: {} },
  views: {
    list: rights,
    check: rights,
    checkMany: rights,
    // No preset grants credits.
    spendLimit: { events: ['granted', 'revoked', 'batchRevoked'], commands: ['grant', 'revoke'] },
  },
})
