import type { FocusEvent } from 'react'
import { isFocusVisible } from '#kit/core/input/modality.ts'

type FocusHandlers<Field extends Element> = {
  readonly onFocus?: (event: FocusEvent<Field>) => void
  readonly onBlur?: (event: FocusEvent<Field>) => void
}

/**
 * Handlers for a text field that mark it with `data-keyboard-focus` when a key has led there. To the browser a text field
 * always looks as if one had.
 */
export function keyboardFocusProps<Field extends Element>({ onFocus, onBlur }: FocusHandlers<Field>) {
  watchKeys()
  return {
    onFocus: (event: FocusEvent<Field>) => {
      if (hasKeyJustMoved && isFocusVisible()) event.currentTarget.setAttribute('data-keyboard-focus', '')
      onFocus?.(event)
    },
    onBlur: (event: FocusEvent<Field>) => {
      event.currentTarget.removeAttribute('data-keyboard-focus')
      onBlur?.(event)
    },
  }
}

let isWatching = false
/** In this task, Tab or an arrow key was pressed. */
let hasKeyJustMoved = false

function watchKeys() {
  if (isWatching) return
  isWatching = true
  document.addEventListener(
    'keydown',
    ({ key }) => {
      if (key !== 'Tab' && !key.startsWith('Arrow')) return
      hasKeyJustMoved = true
      setTimeout(() => {
        hasKeyJustMoved = false
      })
    },
    { capture: true },
  )
}
