import type { Store } from '#kit/core/state/store.ts'
import { isRtl } from '#kit/core/input/page.ts'
import type { MeasuredAnchor } from '#kit/overlays/placement/anchor-box.ts'
import { positionPopup } from '#kit/overlays/placement/position-popup.ts'

/** Shows beside the caret what the chosen command asks for next, unless the page's styles put the hint elsewhere. */
export function showHint(
  element: HTMLElement,
  caret: MeasuredAnchor,
  store: Store<{ hint: string }>,
  writesText: boolean,
): () => void {
  if (getComputedStyle(element).position === 'static') element.style.position = 'fixed'
  element.style.pointerEvents = 'none'
  const write = () => {
    if (writesText) element.textContent = store.get().hint
  }
  write()
  const unsubscribe = store.subscribe(write)
  const side = isRtl(element) ? 'left' : 'right'
  const stop = positionPopup(
    () => caret,
    element,
    { side, align: 'center', sideOffset: 2, collisionPadding: 0 },
    () => {},
  )
  return () => {
    unsubscribe()
    stop()
  }
}
