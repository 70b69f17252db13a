import { expect, test } from 'vitest'
import { RpcError } from '#frontend/live/rpc-error.ts'
import type { Write } from '#src/outbox/stored-writes.ts'
import { afterFault } from './backend-fault.ts'

const MINUTE = 60_000
const write = (retryCount: number, failingSince?: number) => ({ retryCount, failingSince }) as Write
const fault = new RpcError('INTERNAL', 'HTTP 500', 500)

test.each([
  { what: 'the first fault', before: write(0), after: write(1, 20 * MINUTE) },
  { what: 'one of many within minutes', before: write(50, 11 * MINUTE), after: write(51, 11 * MINUTE) },
  { what: 'the fifth over ten minutes', before: write(4, 10 * MINUTE), after: undefined },
  { what: 'the third over a day', before: write(2, 0), after: write(3, 0) },
  { what: 'one since the clock was set back', before: write(9, 99 * MINUTE), after: write(10, 20 * MINUTE) },
  { what: 'no answer', error: new TypeError('Failed to fetch'), before: write(9, 0), after: write(9, 0) },
  { what: 'a restart', error: new RpcError('INTERNAL', 'HTTP 503', 503), before: write(9, 0), after: write(9, 0) },
])('after $what', ({ error = fault, before, after }) => {
  expect(afterFault(before, error, 20 * MINUTE)).toEqual(after)
})
