/** The longest announced wait that a sender waits out in place. */
const MAX_WAIT_MS = 18_000
/** After so many waits in a row the sender gives the write back. */
export const MAX_RATE_LIMIT_WAITS = 6

/** How long a refused write should wait before the same attempt is made again, if it should at all. */
export function rateLimitWait(error: unknown): number | undefined {
  if (!(error instanceof Error) || !('code' in error) || error.code !== 'RATE_LIMITED') return undefined
  if (error.message.includes('Wait a few seconds')) return 3000
  const seconds = /send again in (\d+) seconds?/.exec(error.message)?.[1]
  const wait = (Number(seconds) + 1) * 1000
  return wait <= MAX_WAIT_MS ? wait : undefined
}
