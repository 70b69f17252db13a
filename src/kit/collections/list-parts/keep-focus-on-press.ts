import type { PartView } from '#kit/core/parts/part.ts'

const EDITABLE = 'input, textarea, select, [contenteditable]:not([contenteditable="false"])'

const keepFocus = (event: Event, { el }: Pick<PartView, 'el'>) => {
  const field = event.target instanceof Element ? event.target.closest(EDITABLE) : null
  if (!field || field.contains(el ?? null)) event.preventDefault()
}

/** Handlers of parts whose presses leave the focus where it is, as in the text field above a list. */
export const keepFocusOnPress = { pointerdown: keepFocus, mousedown: keepFocus }
