/** How long somebody needs to notice that something else has come under the pointer. */
const NOTICE_MS = 450
/** Marks what can't be taken back. */
const MARKED = '[data-agent-confirm]'

/**
 * Lets no press confirm what has only just come under the resting pointer, in the place of what was aimed at. The browser
 * tells of it: the pointer lies over another element then without having moved. Gives the function that ends it.
 */
export function keepPressesAimed(): () => void {
  const stopping = new AbortController()
  const options = { capture: true, signal: stopping.signal }
  /** What the pointer lies over, with all around it; and what it lay over when it last moved or pressed. */
  let under: readonly EventTarget[] = []
  let aimed = under
  let cameAt = -Infinity

  const onOver = (event: PointerEvent) => {
    under = event.composedPath()
    cameAt = event.timeStamp
  }
  const aim = () => void (aimed = under)
  const onClick = (event: PointerEvent) => {
    const { target, timeStamp, pointerType } = event
    const marked = target instanceof Element && target.closest(MARKED)
    // Fingers, keys and scripts rest nowhere.
    if (pointerType !== 'mouse' || !marked || aimed.includes(marked) || timeStamp - cameAt > NOTICE_MS) return aim()
    event.preventDefault()
    event.stopImmediatePropagation()
  }
  window.addEventListener('pointerover', onOver, options)
  window.addEventListener('pointermove', aim, options)
  window.addEventListener('click', onClick, options)
  return () => stopping.abort()
}
