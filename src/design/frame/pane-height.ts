import { type Ref, type RefObject, useImperativeHandle, useLayoutEffect, useRef } from 'react'

/**
 * Tells the pane around an element how high that is, as `--shell-<name>-height`, so that what scrolls there leaves room for
 * it. The result goes on the element; the caller's own ref gets it too.
 */
export function usePaneHeightVar<Measured extends HTMLElement>(
  name: string,
  callerRef: Ref<Measured> | undefined,
  enabled = true,
): RefObject<Measured | null> {
  const measured = useRef<Measured>(null)
  useImperativeHandle<Measured | null, Measured | null>(callerRef, () => measured.current)
  useLayoutEffect(() => {
    const element = measured.current
    const pane = element?.closest<HTMLElement>('[data-mw-pane]')
    if (!enabled || !element || !pane) return undefined
    const property = `--shell-${name}-height`
    const write = () => pane.style.setProperty(property, `${element.getBoundingClientRect().height}px`)
    write()
    const observer = new ResizeObserver(write)
    observer.observe(element)
    return () => {
      observer.disconnect()
      pane.style.removeProperty(property)
    }
  }, [name, enabled])
  return measured
}
