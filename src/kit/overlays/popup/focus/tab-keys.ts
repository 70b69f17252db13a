import { focusables, nextFocusableAfter, positiveTabOrder, radioGroupOf } from '#kit/behaviours/focusables.ts'
import { activeLayers, layerContains } from '#kit/behaviours/layer-stack.ts'
import type { Layer } from '#kit/behaviours/layer.ts'
import { tabStops } from '#kit/behaviours/tab-stops.ts'
import { deepActiveElement } from '#kit/core/input/page.ts'
import { focusedIn } from './return-focus.ts'

type Focused = Element | null
type Step = 1 | -1

/** Whether the key is Tab, and still for us to handle. */
export const isPlainTab = ({ key, defaultPrevented, ctrlKey, altKey, metaKey }: KeyboardEvent): boolean =>
  key === 'Tab' && !defaultPrevented && !ctrlKey && !altKey && !metaKey

/** Keeps Tab inside the popup, from the last element back to the first. What counts as inside may lie elsewhere. */
export function cycleTab(event: KeyboardEvent, content: HTMLElement, isInside: (node: Node) => boolean) {
  const { ownerDocument: document } = content
  const step = event.shiftKey ? -1 : 1
  const focused = deepActiveElement(document)
  const stops = tabStops(content)
  const firstStop = (step > 0 ? stops.at(0) : stops.at(-1)) ?? content
  const target =
    positiveTarget(content, focused, step) ??
    (isAtEnd(focused, content, stops, step) ? firstStop : skippedRadio(content, focused, step))
  if (target) moveTo(target, event)
  else returnStrayed(document, firstStop, isInside)
}

/**
 * Keeps Tab inside a popup also when it begins nowhere: a press beside a menu, or a part that the page took away, has
 * left no element with the focus. The browser goes on from that place, and at the end of the popup out of the page.
 */
export function watchTabFromNowhere(layer: Layer, isInnermostTrap: () => boolean): () => void {
  const { el: content } = layer
  const { ownerDocument: document } = content
  /** Popups above may have the focus too. */
  const isInside = (node: Node) =>
    activeLayers().some(other => other.order >= layer.order && layerContains(other, node))
  const onKeyDown = (event: KeyboardEvent) => {
    if (!isPlainTab(event) || focusedIn(document) || !isInnermostTrap()) return
    const firstStop = tabStops(content).at(event.shiftKey ? -1 : 0) ?? content
    returnStrayed(document, firstStop, node => !layer.active || isInside(node))
  }
  document.addEventListener('keydown', onKeyDown)
  return () => document.removeEventListener('keydown', onKeyDown)
}

/** The browser moves the focus now; from some places it leads out of the popup. */
function returnStrayed(document: Document, firstStop: HTMLElement, isInside: (node: Node) => boolean) {
  setTimeout(() => {
    const next = deepActiveElement(document)
    if (next && !isInside(next)) firstStop.focus()
  })
}

/** Lets Tab pass through the popup as if it stood right after its trigger. */
export function flowTab(event: KeyboardEvent, content: HTMLElement, origin: HTMLElement | undefined) {
  const step = event.shiftKey ? -1 : 1
  if (!origin || !isAtEnd(deepActiveElement(content.ownerDocument), content, tabStops(content), step)) return
  const target = step > 0 ? nextFocusableAfter(origin, content) : origin
  if (target) moveTo(target, event)
}

function moveTo(target: HTMLElement, event: Event) {
  event.preventDefault()
  target.focus()
}

/** Whether Tab leaves the popup from here. */
function isAtEnd(focused: Focused, content: HTMLElement, stops: readonly HTMLElement[], step: Step): boolean {
  if (focused === content) return step < 0 || stops.length === 0
  return focused !== null && focused === (step > 0 ? stops.at(-1) : stops[0])
}

/** Elements with a positive tab index come first; across the ends of the popup only we know their order. */
function positiveTarget(content: HTMLElement, focused: Focused, step: Step): HTMLElement | undefined {
  const all = focusables(content)
  const positive = positiveTabOrder(all, content)
  if (positive.length === 0) return undefined
  const order = [...positive, ...all.filter(element => !positive.includes(element))]
  if (focused === content) return order.at(step > 0 ? 0 : -1)
  const index = order.findIndex(element => element === focused)
  const current = order[index]
  const target = order.at((index + step) % order.length)
  if (!current || !target || (current.tabIndex <= 0 && target.tabIndex <= 0)) return undefined
  const entersShadow = step > 0 && current.shadowRoot && focusables(current.shadowRoot).length > 0
  return entersShadow ? undefined : target
}

/** Browsers pass over a group of radio buttons whose checked one can't be focused. */
function skippedRadio(content: HTMLElement, focused: Focused, step: Step): HTMLElement | undefined {
  const all = focusables(content)
  const next = all[all.findIndex(element => element === focused) + step]
  const group = next ? radioGroupOf(next) : []
  const isSkipped = group.some(radio => radio.checked && radio !== next) && !group.some(radio => radio === focused)
  return isSkipped ? next : undefined
}
