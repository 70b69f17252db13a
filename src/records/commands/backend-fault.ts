import type { Write } from '#src/outbox/stored-writes.ts'
import { errorStatus } from '../record-errors.ts'

/** So often, and for so long, the backend has to fail at a write before that is given up. */
const MIN_FAULTS = 5
const MIN_FAILING_MS = 10 * 60_000

/**
 * The write with one more fault of the backend counted, or nothing when it is given up. No answer, or that of somebody
 * on the way, says nothing about the write.
 */
export function afterFault(write: Write, error: unknown, now: number): Write | undefined {
  if (errorStatus(error) !== 500) return write
  const failingSince = Math.min(write.failingSince ?? now, now) // the clock may have been set back
  const retryCount = write.retryCount + 1
  const isHopeless = retryCount >= MIN_FAULTS && now - failingSince >= MIN_FAILING_MS
  return isHopeless ? undefined : { ...write, retryCount, failingSince }
}
