import { layerContains, layerStack } from './layer-stack.ts'
import type { Layer } from './layer.ts'
import { isInsidePersistent } from './persistent-elements.ts'
import { isOnScrollbar } from './scrollbar.ts'

/** A finger that moves further than this scrolls. */
const TAP_PX = 10

type Dismissal = {
  readonly press: PointerEvent
  /** From the top. */
  readonly layers: readonly Layer[]
  /** Nothing on the page may react to the press. */
  readonly isConsuming: boolean
}

/** Dismisses layers when something outside them is pressed in the window. */
export function watchOutsidePresses(window: Window): () => void {
  /** A finger may be about to scroll; its click tells. */
  let touched: Dismissal | undefined
  /** The press began outside a layer that closes, with those below, only if it also ends there. */
  let held: readonly Layer[] = []

  const onPointerDown = (event: PointerEvent) => {
    held = []
    touched = undefined
    const target = innermostTarget(event)
    if (!target) return
    if (event.pointerType === 'touch') {
      touched = dismissalBy(event, target)
      return
    }
    if (isOnScrollbar(event, target)) return
    const { layers, isConsuming } = dismissalBy(event, target)
    const waits = layers[0]?.outsidePress === 'click'
    if (waits && event.button !== 0) return
    if (isConsuming) {
      event.preventDefault()
      swallowNextClick(window)
    }
    if (waits) held = layers
    else dismiss(layers, event)
  }
  const onPointerUp = (event: PointerEvent) => {
    // Browsers also click after a short move, where the finger came down.
    if (touched && isFar(touched, event)) touched = undefined
    const layers = held
    held = []
    const [topmost] = layers
    const target = innermostTarget(event)
    if (!topmost?.active || (target && layerContains(topmost, target, event))) return
    dismiss(layers, event)
  }
  const onMouseDown = (event: MouseEvent) => {
    // Of a finger this comes before its click, and would move the focus.
    if (touched?.isConsuming) event.preventDefault()
  }
  const onClick = (event: MouseEvent) => {
    const tap = touched
    touched = undefined
    if (!tap || isFar(tap, event)) return
    if (tap.isConsuming) swallow(event)
    dismiss(tap.layers, event)
  }

  window.addEventListener('pointerdown', onPointerDown, true)
  window.addEventListener('pointerup', onPointerUp, true)
  window.addEventListener('mousedown', onMouseDown, true)
  window.addEventListener('click', onClick, true)
  return () => {
    window.removeEventListener('pointerdown', onPointerDown, true)
    window.removeEventListener('pointerup', onPointerUp, true)
    window.removeEventListener('mousedown', onMouseDown, true)
    window.removeEventListener('click', onClick, true)
  }
}

const isFar = ({ press }: Dismissal, { clientX, clientY }: MouseEvent) =>
  Math.hypot(clientX - press.clientX, clientY - press.clientY) > TAP_PX

function dismissalBy(press: PointerEvent, target: Node): Dismissal {
  const layers: Layer[] = []
  let isConsuming = false
  if (isInsidePersistent(target)) return { press, layers, isConsuming }
  for (const layer of layerStack.stack.toReversed()) {
    if (!layer.active && !layer.exiting) continue
    if (layerContains(layer, target, press)) break
    if (layer.active) {
      layers.push(layer)
      isConsuming ||= layer.modal
      if (layer.shield) break
    } else if (layer.modal) {
      isConsuming ||= layer.overBackdrop(press.clientX, press.clientY)
      break
    }
  }
  return { press, layers, isConsuming }
}

/** Some may have closed since the press began, or with one above them. */
const dismiss = (layers: readonly Layer[], event: Event) =>
  layers.forEach(layer => layer.active && layer.onOutsidePress(event))

/** The click of this press comes after the layers may have gone, so it is awaited apart from them. */
function swallowNextClick(window: Window) {
  const onClick = (event: MouseEvent) => {
    // A click without a count is no pointer's.
    if (event.detail === 0) return
    swallow(event)
    end()
  }
  const end = () => {
    window.removeEventListener('click', onClick, true)
    window.removeEventListener('pointerdown', end, true)
  }
  window.addEventListener('click', onClick, true)
  window.addEventListener('pointerdown', end, true)
}

function swallow(event: Event) {
  event.preventDefault()
  event.stopPropagation()
}

function innermostTarget(event: Event): Node | undefined {
  const [target] = event.composedPath()
  return target instanceof Node ? target : undefined
}
