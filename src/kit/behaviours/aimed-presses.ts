/** How long somebody needs to notice that something else has come under the pointer. */
const NOTICE_MS = 450
/** What marks a control that can't take its deed back. A press in a text changes nothing. */
const FINAL = '[data-agent-confirm]:not(textarea)'

/**
 * Lets no press confirm what has only just come under the resting pointer, in the place of what was aimed at. The browser
 * tells of it: the pointer lies over something else then without having moved. Gives the function that ends it.
 */
export function keepPressesAimed(): () => void {
  const stopping = new AbortController()
  const options = { capture: true, signal: stopping.signal }
  /** What the pointer lies over, from the inside out, and what it lay over when it last moved or pressed. */
  let under: readonly EventTarget[] = []
  let aimed = under
  let cameAt = -Infinity
  let isHeld = false

  const onOver = (event: PointerEvent) => {
    under = event.composedPath()
    cameAt = event.timeStamp
  }
  const aim = () => void (aimed = under)
  const onPress = ({ target, timeStamp, pointerType }: PointerEvent) => {
    const control = target instanceof Element && target.closest(FINAL)
    // A finger never rests.
    isHeld = pointerType === 'mouse' && !!control && !aimed.includes(control) && timeStamp - cameAt < NOTICE_MS
    if (!isHeld) aim()
  }
  const swallow = (event: MouseEvent) => {
    // Keys and scripts click without a count.
    if (!isHeld || (event.type === 'click' && event.detail === 0)) return
    event.preventDefault()
    event.stopImmediatePropagation()
  }
  window.addEventListener('pointerover', onOver, options)
  window.addEventListener('pointermove', aim, options)
  window.addEventListener('pointerdown', onPress, options)
  for (const type of ['pointerdown', 'mousedown', 'click'] as const) window.addEventListener(type, swallow, options)
  return () => stopping.abort()
}
