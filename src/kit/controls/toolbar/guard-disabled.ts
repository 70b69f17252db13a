const KEYS = new Set(['Enter', ' ', 'ArrowLeft', 'ArrowRight', 'ArrowUp', 'ArrowDown'])

/** Keeps presses from a disabled item, which the keyboard still reaches and leaves. */
export function guardDisabled(
  element: HTMLElement,
  isDisabled: () => boolean,
  /** Moves on by the key; whether the item needs the key itself. */
  move: (event: KeyboardEvent) => boolean,
): () => void {
  const onKeyDown = (event: KeyboardEvent) => {
    if (!isDisabled() || !KEYS.has(event.key)) return
    if (!move(event)) event.preventDefault()
    event.stopPropagation()
  }
  const onClick = (event: Event) => {
    if (!isDisabled()) return
    event.preventDefault()
    event.stopPropagation()
  }
  const onPointerDown = (event: Event) => {
    if (isDisabled()) event.stopPropagation()
  }
  element.addEventListener('keydown', onKeyDown, true)
  element.addEventListener('click', onClick, true)
  element.addEventListener('pointerdown', onPointerDown, true)
  return () => {
    element.removeEventListener('keydown', onKeyDown, true)
    element.removeEventListener('click', onClick, true)
    element.removeEventListener('pointerdown', onPointerDown, true)
  }
}
