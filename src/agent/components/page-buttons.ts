import { sortByDocumentOrder } from '#kit/core/parts/document-order.ts'
import { agentName, agentText } from './agent-text.ts'
import { hasFunction } from './component-interface.ts'
import { partsInSlot, type ShownComponent, type ShownPart, unkeyedPart } from './shown-component.ts'
import { surroundingsOf } from './surroundings.ts'
import { isRendered } from './visibility.ts'

const BUTTONS = 'button, [role="button"], [role^="menuitem"]'
const POPUP = '[popover]'

export const isButton = (element: Element): boolean => element.matches('button, [role="button"]')

/** The button or link that the whole component is. */
export function pressableRoot(parts: readonly ShownPart[]): HTMLElement | undefined {
  const root = unkeyedPart(parts, 'root')?.el
  return root && (isButton(root) || root.matches('a[href]')) ? root : undefined
}

/** The button that a press without a text means. */
export function mainButton({ instance, parts }: ShownComponent): HTMLElement | undefined {
  const triggers = hasFunction(instance, 'setOpen') ? partsInSlot(parts, 'trigger') : []
  return pressableRoot(parts) ?? (triggers.length === 1 ? triggers[0]?.el : undefined)
}

export const buttonText = (button: Element): string => agentText(button) || agentName(button)

/** The buttons inside the component that can be reached, in the order of the page. */
export function componentButtons({ entry, parts }: ShownComponent): readonly HTMLElement[] {
  const triggers = partsInSlot(parts, 'content').length > 0 ? partsInSlot(parts, 'trigger') : []
  const found = new Set(parts.flatMap(({ el }) => buttonsIn(el)))
  if (entry.component === 'toast') for (const { slot, el } of parts) if (TOAST_BUTTONS.has(slot)) found.add(el)
  const reachable = [...found].filter(button => isReachable(button) && !triggers.some(({ el }) => el.contains(button)))
  return sortByDocumentOrder(reachable.map(el => ({ el }))).map(({ el }) => el)
}

const TOAST_BUTTONS = new Set(['action', 'close'])

/** Those of a popup inside are that popup's. */
function buttonsIn(element: HTMLElement): readonly HTMLElement[] {
  const popup = element.closest(POPUP)
  const inside = [...element.querySelectorAll<HTMLElement>(BUTTONS)].filter(button => button.closest(POPUP) === popup)
  return element.matches(BUTTONS) ? [element, ...inside] : inside
}

function isReachable(element: Element): boolean {
  const { isInert, isOffLimits } = surroundingsOf(element)
  return !isInert && !isOffLimits && isRendered(element)
}

/** The triggers that show, when there are several. */
export function severalTriggers(parts: readonly ShownPart[]): readonly HTMLElement[] {
  const triggers = partsInSlot(parts, 'trigger').filter(({ el }) => isRendered(el))
  return triggers.length > 1 ? sortByDocumentOrder(triggers).map(({ el }) => el) : []
}
