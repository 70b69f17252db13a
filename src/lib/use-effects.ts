import { useEffect, useEffectEvent } from 'react'

type Effect = () => void | (() => void)

/** Runs once after the component has mounted. What it returns runs at the end, as with any effect. */
export function useMountEffect(effect: Effect): void {
  const run = useEffectEvent(effect)
  useEffect(() => run(), [])
}

/** Runs after mounting and whenever one of the values has changed, but not when the function alone has. */
export function useDepsEffect(deps: readonly [unknown?, unknown?, unknown?, unknown?, unknown?], effect: Effect): void {
  const run = useEffectEvent(effect)
  const [a, b, c, d, e] = deps
  useEffect(() => run(), [a, b, c, d, e])
}
