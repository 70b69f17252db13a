import { useCallback, useMemo, useSyncExternalStore } from 'react'
import type { Stop } from '#src/lib/listeners.ts'

/** A longer timer would fire at once. */
const MAX_TIMER_MS = 2_147_483_647

/** The time as of the last tick. It stands still while not enabled. */
export function useNow(intervalMs: number, enabled = true): number {
  const clock = useMemo(() => tickingClock(intervalMs, enabled), [intervalMs, enabled])
  return useSyncExternalStore(clock.subscribe, clock.read)
}

/** Whether the deadline lies ahead; renders again when it has passed. */
export function useUntil(deadline: number | undefined): boolean {
  const isAhead = () => deadline !== undefined && deadline > Date.now()
  const subscribe = useCallback(
    (listener: () => void) => (deadline === undefined ? nothing : onceAfter(deadline, listener)),
    [deadline],
  )
  return useSyncExternalStore(subscribe, isAhead)
}

/** Changes whenever an entry runs out: `read` gives the end of the last one that did, or 0. */
export function deadlineStore(entries: readonly { readonly until: number }[], now = Date.now) {
  return {
    subscribe: (listener: () => void): Stop => {
      const stops = entries.map(({ until }) => onceAfter(until, listener, now))
      return () => {
        for (const stop of stops) stop()
      }
    },
    read: () => Math.max(0, ...entries.map(entry => entry.until).filter(until => until <= now())),
  }
}

function tickingClock(intervalMs: number, enabled: boolean) {
  let time = Date.now()
  return {
    read: () => time,
    subscribe: (listener: () => void): Stop => {
      if (!enabled) return nothing
      const timer = setInterval(() => {
        time = Date.now()
        listener()
      }, intervalMs)
      return () => clearInterval(timer)
    },
  }
}

const nothing = () => {}

/** Calls the listener when the time has passed; never for one that has passed already. */
export function onceAfter(time: number, listener: () => void, now = Date.now): Stop {
  let timer: ReturnType<typeof setTimeout> | undefined
  const wait = () => {
    const check = () => (time > now() ? wait() : listener())
    timer = setTimeout(check, Math.min(time - now() + 1, MAX_TIMER_MS))
  }
  if (time > now()) wait()
  return () => clearTimeout(timer)
}
