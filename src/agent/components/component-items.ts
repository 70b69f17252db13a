import type { ComponentInstance } from '#kit/core/declaring/component-instance.ts'
import { isDisabledElement } from '#kit/core/input/page.ts'
import { sortByDocumentOrder } from '#kit/core/parts/document-order.ts'
import { keyOfValue } from '#kit/core/state/key-of-value.ts'
import { valueAt } from '#kit/core/state/store.ts'
import { agentName, agentText, tidy } from './agent-text.ts'
import { partsInSlot, type ShownPart } from './shown-component.ts'
import { surroundingsOf } from './surroundings.ts'
import { isUsable, isVisible } from './visibility.ts'

export type AgentItem = { readonly value: string; readonly label: string }
/** An item of a component's data, with the value that it stands for. */
export type DataItem = AgentItem & { readonly raw: unknown; readonly isDisabled: boolean }

type GivenItem = {
  readonly type?: unknown
  readonly items?: unknown
  readonly value?: unknown
  readonly label?: unknown
  readonly element?: unknown
  readonly disabled?: unknown
  readonly children?: unknown
}

/** The items that the component was given as data; nothing when it has no such list. */
export function componentItems(instance: ComponentInstance): readonly DataItem[] | undefined {
  const { agent } = instance.declaration
  const given = agent?.items ? agent.items(instance.api) : valueAt(instance.get(), 'items')
  if (!Array.isArray(given)) return undefined
  const values = new Set<string>()
  return [...flatten(instance, given), ...emptyQueryItems(instance)].filter(({ value }) => {
    const isNew = !values.has(value)
    values.add(value)
    return isNew
  })
}

/** Those that a searchable list shows while nothing is typed. */
export function emptyQueryItems(instance: ComponentInstance): readonly DataItem[] {
  const given = valueAt(instance.options, 'emptyItems')
  return Array.isArray(given) ? flatten(instance, given) : []
}

function flatten(instance: ComponentInstance, list: readonly unknown[]): readonly DataItem[] {
  return list.flatMap(entry => {
    if (typeof entry === 'string') return { value: entry, label: entry, raw: entry, isDisabled: false }
    if (typeof entry !== 'object' || entry === null) return []
    const { type, items, children, value, label, element, disabled }: GivenItem = entry
    if (type === 'separator') return []
    if (type === 'group') return Array.isArray(items) ? flatten(instance, items) : []
    const inner = Array.isArray(children) ? flatten(instance, children) : []
    if (element instanceof Element && !isUsable(element)) return inner
    const text = textOfValue(instance, value)
    const shown = typeof label === 'string' ? tidy(label) : element instanceof Element ? agentName(element) || text : ''
    return [{ value: text, label: shown, raw: value, isDisabled: disabled === true }, ...inner]
  })
}

export const textOfValue = (instance: ComponentInstance, value: unknown): string =>
  typeof value === 'object' && value !== null ? instance.keyOf(value) : keyOfValue(value)

/** The items that the page shows, or would show if what is around them were open. */
export function pageItems(parts: readonly ShownPart[]): readonly AgentItem[] {
  const items = sortByDocumentOrder(parts.filter(part => isItem(part) && isThere(part.el)))
  const triggers = new Map(partsInSlot(parts, 'trigger').map(({ key, el }) => [key, el]))
  const links = partsInSlot(parts, 'link')
  const listed = items.filter(({ key, el }) => triggers.has(key) || !links.some(link => el.contains(link.el)))
  const elements = new Set<Element>(items.map(({ el }) => el))
  return listed.map(({ key, el }) => {
    const source = triggers.get(key) ?? el
    return { value: key, label: agentText(source, elements) || agentName(source) }
  })
}

const isItem = ({ slot, key, el }: ShownPart) =>
  key !== '' && (slot === 'item' || slot === 'tab' || (slot === 'root' && el.getAttribute('role') === 'radio'))

function isThere(element: Element): boolean {
  if (surroundingsOf(element).isInClosedContent || isVisible(element)) return true
  return getComputedStyle(element).display === 'contents' && [...element.children].some(isVisible)
}

/** The values of the items that can't be chosen now. */
export function disabledItems(instance: ComponentInstance, parts: readonly ShownPart[]): ReadonlySet<string> {
  const ofData = componentItems(instance)?.filter(({ isDisabled }) => isDisabled) ?? []
  const ofPage = parts.filter(part => isItem(part) && (part.props.disabled === true || isDisabledElement(part.el)))
  return new Set([...ofData.map(({ value }) => value), ...ofPage.map(({ key }) => key)])
}
