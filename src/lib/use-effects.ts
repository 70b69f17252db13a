import { useCallback, useEffect, useEffectEvent, useLayoutEffect, useRef, useState } from 'react'
import { perSession } from './session-scope.ts'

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

/** Tells whether the component is still on the page, and open, for who comes back to it with an answer. */
export function useIsShown(isOpen = true): () => boolean {
  const isShown = useRef(false)
  useEffect(() => {
    isShown.current = isOpen
    return () => void (isShown.current = false)
  }, [isOpen])
  return useCallback(() => isShown.current, [])
}

/** What each list had when it was seen last. */
const seen = perSession(() => new Map<string, ReadonlyMap<string, string>>())

/** Hears of each thing that a list had and has no more, also when that happened out of sight. */
export function useGoneFrom<Thing>(
  list: string,
  things: readonly Thing[] | undefined,
  nameOf: (thing: Thing) => readonly [id: string, name: string],
  onGone: (id: string, name: string) => void,
): void {
  useDepsEffect([list, things], () => {
    if (!things) return
    const names = new Map(things.map(nameOf))
    const before = seen().get(list) ?? names
    seen().set(list, names)
    for (const [id, name] of before) if (!names.has(id)) onGone(id, name)
  })
}

/** The first value that there was, whatever comes in its place. */
export function useFirst<Value>(value: Value | undefined): Value | undefined {
  const [first, setFirst] = useState(value)
  if (first === undefined && value !== undefined) setFirst(value)
  return first ?? value
}

/** Hears of something that was there and is gone, as it was. */
export function useGone<Thing extends object>(thing: Thing | undefined, onGone: (thing: Thing) => void): void {
  const last = useRef(thing)
  const tell = useEffectEvent(onGone)
  // At once: somebody may be typing.
  useLayoutEffect(() => {
    if (last.current && !thing) tell(last.current)
    last.current = thing
  }, [thing])
}
