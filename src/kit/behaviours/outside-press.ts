import { layerContains, layerStack } from './layer-stack.ts'
import type { Layer } from './layer.ts'
import { isInsidePersistent } from './persistent-elements.ts'
import { isOnScrollbar } from './scrollbar.ts'

/** A finger that moves further than this scrolls. */
const TAP_PX = 10

type Press = { readonly event: PointerEvent; readonly target: Node }
type Dismissal = {
  /** From the top. */
  readonly layers: readonly Layer[]
  /** Nothing on the page may react to the press. */
  readonly isConsuming: boolean
}

/** Dismisses layers when something outside them is pressed in the window. */
export function watchOutsidePresses(window: Window): () => void {
  /** A finger may be about to scroll; its click tells. */
  let touch: Press | undefined
  /** The press began outside a layer that closes only if it also ends there. */
  let held: (Press & { readonly layer: Layer }) | undefined

  const onPointerDown = (event: PointerEvent) => {
    held = undefined
    touch = undefined
    const target = innermostTarget(event)
    if (!target) return
    const press = { event, target }
    if (event.pointerType === 'touch') {
      touch = press
      return
    }
    if (isOnScrollbar(event, target)) return
    const { layers, isConsuming } = dismissalBy(press)
    const [topmost] = layers
    const waits = topmost?.outsidePress === 'click'
    if (waits && event.button !== 0) return
    if (isConsuming) {
      event.preventDefault()
      swallowNextClick(window)
    }
    if (waits) held = { ...press, layer: topmost }
    else dismiss(layers, event)
  }
  const onPointerUp = (event: PointerEvent) => {
    // Browsers also click after a short move, where the finger came down.
    if (touch && isFar(touch, event)) touch = undefined
    const press = held
    held = undefined
    const target = innermostTarget(event)
    if (!press?.layer.active || (target && layerContains(press.layer, target, event))) return
    dismiss(dismissalBy(press).layers, event)
  }
  const onClick = (event: MouseEvent) => {
    const press = touch
    touch = undefined
    if (!press || isFar(press, event)) return
    const { layers, isConsuming } = dismissalBy(press)
    if (isConsuming) swallow(event)
    dismiss(layers, event)
  }

  window.addEventListener('pointerdown', onPointerDown, true)
  window.addEventListener('pointerup', onPointerUp, true)
  window.addEventListener('click', onClick, true)
  return () => {
    window.removeEventListener('pointerdown', onPointerDown, true)
    window.removeEventListener('pointerup', onPointerUp, true)
    window.removeEventListener('click', onClick, true)
  }
}

const isFar = ({ event }: Press, { clientX, clientY }: MouseEvent) =>
  Math.hypot(clientX - event.clientX, clientY - event.clientY) > TAP_PX

function dismissalBy({ event, target }: Press): Dismissal {
  const layers: Layer[] = []
  let isConsuming = false
  if (isInsidePersistent(target)) return { layers, isConsuming }
  for (const layer of layerStack.stack.toReversed()) {
    if (!layer.active && !layer.exiting) continue
    if (layerContains(layer, target, event)) break
    if (layer.active) {
      layers.push(layer)
      isConsuming ||= layer.modal
      if (layer.shield) break
    } else if (layer.modal) {
      isConsuming ||= layer.overBackdrop(event.clientX, event.clientY)
      break
    }
  }
  return { layers, isConsuming }
}

const dismiss = (layers: readonly Layer[], event: Event) => layers.forEach(layer => layer.onOutsidePress(event))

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
