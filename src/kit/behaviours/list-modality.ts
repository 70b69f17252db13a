const MODIFIERS = new Set(['Meta', 'Control', 'Alt', 'Shift'])
/** Browsers report small moves of a pointer that rests, for instance when the list scrolls below it. */
const REST_PX = 2

/**
 * Tells styles, through `data-modality`, whether a list is used with the keyboard or a pointer. Keys pressed in the
 * extra targets count as well, such as those of the list's text field.
 */
export function trackModality(
  element: HTMLElement,
  initial: 'keyboard' | 'pointer',
  extraTargets?: () => readonly (Element | undefined)[],
): () => void {
  const { ownerDocument: document } = element
  let modality: typeof initial | undefined
  let last: PointerEvent | undefined

  const set = (next: typeof initial) => {
    if (next === modality) return
    modality = next
    element.setAttribute('data-modality', next)
  }
  const onKeyDown = (event: KeyboardEvent) => {
    if (modality === 'keyboard' || event.metaKey || event.ctrlKey || MODIFIERS.has(event.key)) return
    const path = event.composedPath()
    if ([element, ...(extraTargets?.() ?? [])].some(target => target && path.includes(target))) set('keyboard')
  }
  const onPointerDown = () => set('pointer')
  const onPointerMove = (event: PointerEvent) => {
    const hasMoved = last && Math.hypot(event.clientX - last.clientX, event.clientY - last.clientY) > REST_PX
    last = event
    if (hasMoved) set('pointer')
  }

  set(initial)
  document.addEventListener('keydown', onKeyDown, true)
  element.addEventListener('pointerdown', onPointerDown, true)
  element.addEventListener('pointermove', onPointerMove, true)
  return () => {
    document.removeEventListener('keydown', onKeyDown, true)
    element.removeEventListener('pointerdown', onPointerDown, true)
    element.removeEventListener('pointermove', onPointerMove, true)
    element.removeAttribute('data-modality')
  }
}
