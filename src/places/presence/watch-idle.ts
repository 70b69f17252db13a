import { IDLE_MS } from '#src/lib/idle-time.ts'
import type { Stop } from '#src/lib/listeners.ts'

const INPUTS = ['pointerdown', 'pointermove', 'keydown', 'wheel', 'touchstart'] as const
const CHECK_MS = 15_000

type WatchIdleOptions = {
  /** Hears when it turns. */
  readonly onChange: (idle: boolean) => void
  /** For how long the whole computer has been left alone, where that can be known. */
  readonly quietMs?: () => Promise<number>
  readonly target?: EventTarget
  readonly idleMs?: number
  readonly now?: () => number
  /** Repeats until it is stopped. */
  readonly every?: (check: () => void) => Stop
}

/** Tells whether the person has left. */
export function watchIdle(options: WatchIdleOptions) {
  const { onChange, quietMs, target = window, idleMs = IDLE_MS, now = Date.now, every = everyQuarterMinute } = options
  let lastInput = now()
  let idle = false

  const turn = (next: boolean) => {
    if (next === idle) return
    idle = next
    onChange(idle)
  }
  const touched = () => {
    lastInput = now()
    turn(false)
  }
  const check = async () => {
    const askedAt = lastInput
    const elsewhere = await quietMs?.().catch(() => undefined) // the page's own time stands
    if (askedAt === lastInput && !stopped) turn(Math.min(now() - lastInput, elsewhere ?? Infinity) >= idleMs)
  }

  let stopped = false
  for (const input of INPUTS) target.addEventListener(input, touched, { passive: true })
  const stopChecks = every(() => void check())
  return {
    idle: () => idle,
    stop() {
      stopped = true
      stopChecks()
      for (const input of INPUTS) target.removeEventListener(input, touched)
    },
  }
}

function everyQuarterMinute(check: () => void): Stop {
  const timer = setInterval(check, CHECK_MS)
  return () => clearInterval(timer)
}
