import { isPrintableKey } from '#kit/behaviours/typeahead.ts'

const WRITING_KEYS = new Set(['Enter', 'Backspace', 'Delete', 'Shift', 'Dead', 'Process'])

/** Other keys, such as Tab, lead elsewhere. */
export const isWritingKey = (event: KeyboardEvent): boolean => isPrintableKey(event) || WRITING_KEYS.has(event.key)

let isLed = false

/** The place in which somebody stood is gone, and another one comes without their asking. */
export function leadAway(): void {
  isLed = true
  document.addEventListener('pointerdown', arrive, true)
  document.addEventListener('keydown', arrive, true)
}

/** Whether they may still be writing what was meant for the place before, so that no field of this one may take it. */
export const isLedAway = (): boolean => isLed

/** The first press or key that doesn't write shows that they have seen where they are. */
function arrive(event: Event): void {
  if (event instanceof KeyboardEvent && isWritingKey(event)) return
  isLed = false
  document.removeEventListener('pointerdown', arrive, true)
  document.removeEventListener('keydown', arrive, true)
}
