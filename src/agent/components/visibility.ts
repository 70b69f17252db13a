import { activeLayers } from '#kit/behaviours/layer-stack.ts'
import type { ShownPart } from './shown-component.ts'
import { surroundingsOf } from './surroundings.ts'

/** Whether the browser shows the element, wherever the page is scrolled to. */
export const isRendered = (element: Element): boolean => element.checkVisibility({ visibilityProperty: true })

/** Whether a person can see the element: what is disappearing counts as gone. */
export const isVisible = (element: Element): boolean => !surroundingsOf(element).isLeaving && isRendered(element)

/** Whether a person could use it, too. */
export function isUsable(element: Element): boolean {
  const { isInert, isOffLimits } = surroundingsOf(element)
  return !isInert && !isOffLimits && isVisible(element)
}

/** Whether an open modal layer lies over all of a component. */
export function isCovered({ parts }: { readonly parts: readonly ShownPart[] }): boolean {
  const visible = parts.filter(({ el }) => isVisible(el))
  return visible.length > 0 && visible.every(({ el }) => surroundingsOf(el).isInert || holdsModalLayer(el))
}

/** A layer may lie inside what it covers: the rest in there is inert. */
const holdsModalLayer = (element: Element): boolean =>
  activeLayers().some(layer => layer.keep && layer.el !== element && element.contains(layer.el))
