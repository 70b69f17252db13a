import { useEffect, useEffectEvent } from 'react'

/** Looks again whenever the person comes back to the application and, while there is an interval, on each tick. */
export function usePaymentWatch(onFocus: () => void, intervalMs?: number, onTick?: () => void): void {
  const focus = useEffectEvent(onFocus)
  const tick = useEffectEvent(() => onTick?.())
  useEffect(() => {
    const hear = () => focus()
    window.addEventListener('focus', hear)
    return () => window.removeEventListener('focus', hear)
  }, [])
  useEffect(() => {
    if (intervalMs === undefined) return
    const timer = setInterval(() => tick(), intervalMs)
    return () => clearInterval(timer)
  }, [intervalMs])
}
