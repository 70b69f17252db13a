/**
 * Calls the function when the finger of the press is lifted after what it touched has left the page. Browsers tell only
 * the touched element of that, with no pointer event.
 */
export function onLostTouch(press: PointerEvent, listener: (event: Event) => void, signal: AbortSignal) {
  const [touched] = press.composedPath()
  if (press.pointerType !== 'touch' || !(touched instanceof Node)) return
  const onLift = (event: Event) => {
    if (!touched.isConnected) listener(event)
  }
  touched.addEventListener('touchend', onLift, { signal })
  touched.addEventListener('touchcancel', onLift, { signal })
}
