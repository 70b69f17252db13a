import { expect, test } from 'vitest'
import { RpcError } from '#frontend/live/rpc-error.ts'
import { isTransient } from './record-errors.ts'

test.each([
  [new RpcError('X', 'down', 503), true],
  [new RpcError('X', 'no answer', 0), true],
  [new RpcError('FORBIDDEN', 'no', 403), false],
  [Object.assign(new Error('odd'), { code: 'INTERNAL' }), true],
  [Object.assign(new Error('odd'), { code: 'TAKEN' }), false],
  [Object.assign(new Error("card.Card doesn't match the contract: id"), { status: 503 }), false],
  ['no error', true],
])('%s may pass: %s', (error, passes) => {
  expect(isTransient(error)).toBe(passes)
})
