import { layerContains } from '#kit/behaviours/layer-stack.ts'
import type { Layer } from '#kit/behaviours/layer.ts'
import { isInsidePersistent } from '#kit/behaviours/persistent-elements.ts'
import { deepActiveElement } from '#kit/core/input/page.ts'

/** Calls the function when focus leaves an open popup for another place, and not by a press inside it. */
export function watchFocusLoss(layer: Layer, onLoss: (event: Event) => void): () => void {
  const { el: content } = layer
  const { ownerDocument: document } = content
  let pressed: MouseEvent | undefined
  let isTabbing = false

  const isInside = (node: EventTarget | null, event?: Event) =>
    node instanceof Node && layerContains(layer, node, event)
  /** A press on text inside may focus something around the popup; one in a toast closes nothing. */
  const isHarmless = (press: MouseEvent | undefined) =>
    press?.target instanceof Node && (isInside(press.target, press) || isInsidePersistent(press.target))
  const onMouseDown = (event: MouseEvent) => {
    pressed = event
    isTabbing = false
    setTimeout(() => {
      pressed = undefined
    })
  }
  const onKeyDown = ({ key }: KeyboardEvent) => {
    isTabbing = key === 'Tab'
  }
  const onFocusIn = (event: FocusEvent) => {
    isTabbing = false
    if (layer.active && !isHarmless(pressed) && !isInside(deepActiveElement(document))) onLoss(event)
  }
  const onFocusOut = (event: FocusEvent) => {
    if (!isTabbing || event.relatedTarget) return
    // Tab led out of the page.
    setTimeout(() => {
      if (layer.active && !isInside(deepActiveElement(document))) onLoss(event)
    })
  }

  document.addEventListener('mousedown', onMouseDown, true)
  document.addEventListener('focusin', onFocusIn)
  content.addEventListener('keydown', onKeyDown, true)
  content.addEventListener('focusout', onFocusOut)
  return () => {
    document.removeEventListener('mousedown', onMouseDown, true)
    document.removeEventListener('focusin', onFocusIn)
    content.removeEventListener('keydown', onKeyDown, true)
    content.removeEventListener('focusout', onFocusOut)
  }
}
