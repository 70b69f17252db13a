import { expect, test } from 'vitest'
import { RpcError } from '#frontend/live/rpc-error.ts'
import { isFinalError } from './final-error.ts'

test.each([
  [new RpcError('IDEMPOTENCY_CONFLICT', 'Another input.', 409), true],
  [new RpcError('TAKEN', 'Taken.', 503), true],
  [new RpcError('BUSY', 'Busy.', 503), false],
  [new RpcError('RATE_LIMITED', 'Slow down: send again in 4 seconds', 429), false],
  [new RpcError('RATE_LIMITED', 'Slow down: send again in 30 seconds', 429), true],
  [new RpcError('BUSY', 'Later.', 429), false],
  [new TypeError('Failed to fetch'), false],
  [new Error("card.rename answer doesn't match the contract: id"), true],
])('%s is final: %s', (error, isFinal) => {
  expect(isFinalError(error, { TAKEN: {} })).toBe(isFinal)
})
