import type { Stop } from '#src/lib/listeners.ts'
import type { Point } from './area.ts'

type PointerHandlers = { readonly move: (point: Point) => void; readonly leave: () => void }

/** Follows the pointer over an element, or over the whole window. */
export function watchPointer(element: HTMLElement, wholeWindow: boolean, { move, leave }: PointerHandlers): Stop {
  const end = new AbortController()
  const { signal } = end
  const hear = ({ clientX, clientY }: PointerEvent) => {
    if (!document.hidden) move({ x: clientX, y: clientY })
  }
  const edge = wholeWindow ? document.documentElement : element
  if (wholeWindow) window.addEventListener('pointermove', hear, { passive: true, signal })
  else element.addEventListener('pointermove', hear, { passive: true, signal })
  edge.addEventListener('pointerleave', leave, { signal })
  window.addEventListener('blur', leave, { signal })
  document.addEventListener('visibilitychange', () => document.hidden && leave(), { signal })
  return () => end.abort()
}
