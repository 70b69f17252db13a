import { rateLimitWait } from '#src/outbox/rate-limit-wait.ts'
import { isShapeError } from '../check-shape.ts'
import { errorCode, errorStatus } from '../record-errors.ts'

const FINAL_CODES = new Set([
  'UNAUTHENTICATED',
  'FORBIDDEN',
  'INVALID_INPUT',
  'NOT_FOUND',
  'IDEMPOTENCY_CONFLICT',
  'OVERTAKEN',
])
/** Refusals that pass with time. */
const PASSING_STATUSES = new Set([408, 429])

/** Whether the same write would fail again. `declared` holds the errors of its command by code. */
export function isFinalError(error: unknown, declared: object): boolean {
  const status = errorStatus(error)
  if (status !== undefined && status >= 400 && status < 500 && !PASSING_STATUSES.has(status)) return true
  // The backend has done its work, and would give the same answer once more.
  if (isShapeError(error)) return true
  const code = errorCode(error)
  if (code === 'RATE_LIMITED') return rateLimitWait(error) === undefined
  return FINAL_CODES.has(code) || Object.hasOwn(declared, code)
}
