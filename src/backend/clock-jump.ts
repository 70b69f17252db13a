import type { Stop } from '#src/lib/listeners.ts'

const CHECK_MS = 10_000
/** Browsers let the timers of hidden pages wait for up to a minute. */
const MAX_LATE_MS = 75_000

/** Tells when the page stood still for a while, as in a sleep of the computer. */
export function onClockJump(listener: () => void): Stop {
  let checkedAt = Date.now()
  const timer = setInterval(() => {
    const now = Date.now()
    const hasJumped = now - checkedAt > MAX_LATE_MS
    checkedAt = now
    if (hasJumped) listener()
  }, CHECK_MS)
  return () => clearInterval(timer)
}
