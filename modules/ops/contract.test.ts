import { expect, test } from 'vitest'
import { testContract } from '../testing/test-contract.ts'
import { ops } from './contract.ts'
import { opsFlagBounds } from './flag-bounds.ts'

const text = { externalId: 'e', title: 't', culprit: 'c', surface: 'web', release: 'r', frame: 'f' }
const serverId = 's'
const support = { action: 'grantCredits', targetId: 'a', reason: 'out' }

testContract(ops, {
  recordError: {
    takes: [text, { ...text, hourlyCounts: Array(24).fill(0) }],
    refuses: [23, 25].map(hours => ({ ...text, hourlyCounts: Array(hours).fill(0) })),
  },
  setServerOverride: {
    takes: [{ serverId, voiceCapHours: null }],
    refuses: [
      { serverId, voiceCapHours: 5 },
      { serverId, voiceCapHours: 5001 },
    ],
  },
  supportAction: {
    takes: [support],
    refuses: [
      { ...support, reason: ' ok ' },
      { ...support, amountUsd: 0.5 },
      { ...support, amountUsd: 5001 },
    ],
  },
  listUsers: { refuses: [{ limit: 201 }] },
  telemetry: { takes: [{}], refuses: [{ windowDays: 10 }] },
})

test('numeric flags without bounds of their own go from 0 to 500', () => {
  expect(opsFlagBounds('charge-gap-share')).toEqual({ min: 0.5, max: 50, step: 0.5 })
  expect(opsFlagBounds('constructor')).toEqual({ min: 0, max: 500, step: 1 })
})
