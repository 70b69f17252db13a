import { sortByDocumentOrder } from '#kit/core/parts/document-order.ts'
import type { ComponentInstance } from '#kit/core/declaring/component-instance.ts'
import type { PartProps } from '#kit/core/parts/part.ts'

export type ConnectedPart = { readonly el: HTMLElement; readonly key: string; readonly props: PartProps }

/** The parts of a slot that are in the document, in its order. */
export function connectedParts(component: Pick<ComponentInstance, 'owner'>, slot: string): readonly ConnectedPart[] {
  const parts = component.owner.parts.inSlot(slot)
  return sortByDocumentOrder(parts.flatMap(({ el, key, props }) => (el?.isConnected ? { el, key, props } : [])))
}

/** Whether an event belongs to the element, not to a part of the same kind inside it. */
export function isOwnEvent(
  element: HTMLElement,
  event: Event,
  selector = `[data-slot="${element.dataset.slot}"]`,
): boolean {
  return event.target instanceof Element && event.target.closest(selector) === element
}
