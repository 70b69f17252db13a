import { recordsSpec } from '#core/records-spec.ts'
import { capability } from './contract.ts'

const rights = {
  events: ['granted', 'revoked', 'batchRevoked', 'presetApplied'],
  commands: ['grant', 'revoke', 'applyPreset'],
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
