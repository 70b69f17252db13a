/** Browsers run timers that are to wait longer at once. */
const LONGEST_TIMER_MS = 2 ** 31 - 1

export type TimedToast = {
  readonly id: string
  readonly version: number
  readonly duration: number
  /** Something keeps this one open. */
  readonly held: boolean
}
type Countdown = {
  readonly version: number
  readonly duration: number
  remaining: number
  running: { readonly since: number; readonly timer: ReturnType<typeof setTimeout> } | undefined
}

/** Counts down how long each toast stays. `onExpire` gives false when the toast refused to close. */
export function createToastTimers(onExpire: (id: string) => boolean, now: () => number = Date.now) {
  const countdowns = new Map<string, Countdown>()
  const pauses = new Set<string>()
  let visible: readonly TimedToast[] = []

  const remainingOf = ({ remaining, running }: Countdown) => remaining - (running ? now() - running.since : 0)
  const stop = (countdown: Countdown | undefined) => {
    if (!countdown?.running) return
    clearTimeout(countdown.running.timer)
    countdown.remaining = remainingOf(countdown)
    countdown.running = undefined
  }
  const start = (id: string, countdown: Countdown) => {
    const { remaining, running } = countdown
    if (running || remaining > LONGEST_TIMER_MS) return
    const timer = setTimeout(() => expire(id, countdown), Math.max(0, remaining))
    countdown.running = { since: now(), timer }
  }
  const expire = (id: string, countdown: Countdown) => {
    countdown.running = undefined
    countdown.remaining = 0
    if (onExpire(id) || countdowns.get(id) !== countdown) return
    countdown.remaining = countdown.duration
    align()
  }
  /** Only what is visible, not held and not paused runs. */
  const align = () => {
    const shown = new Set(visible.map(toast => toast.id))
    for (const [id, countdown] of countdowns) if (!shown.has(id)) stop(countdown)
    for (const { id, version, duration, held } of visible) {
      let countdown = countdowns.get(id)
      if (countdown?.version !== version) {
        stop(countdown)
        countdown = { version, duration, remaining: duration, running: undefined }
        countdowns.set(id, countdown)
      }
      if (held || pauses.size > 0) stop(countdown)
      else start(id, countdown)
    }
  }

  return {
    /** Takes the visible toasts, and the ids of all that the toaster has. */
    update: (toasts: readonly TimedToast[], ids: ReadonlySet<string>) => {
      visible = toasts
      for (const [id, countdown] of countdowns) {
        if (ids.has(id)) continue
        stop(countdown)
        countdowns.delete(id)
      }
      align()
    },
    pause: (reason: string) => {
      if (pauses.has(reason)) return
      pauses.add(reason)
      align()
    },
    resume: (reason: string) => {
      if (pauses.delete(reason)) align()
    },
    isPaused: () => pauses.size > 0,
    remaining: (id: string): number | undefined => {
      const countdown = countdowns.get(id)
      return countdown && remainingOf(countdown)
    },
    destroy: () => {
      countdowns.forEach(stop)
      countdowns.clear()
      visible = []
    },
  }
}
