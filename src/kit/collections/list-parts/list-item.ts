import { escapeIdPart } from '#kit/behaviours/escape-id-part.ts'
import type { ItemMeta } from '#kit/behaviours/list-entry.ts'
import type { ListNavigation } from '#kit/behaviours/list-navigation.ts'
import { kind } from '#kit/core/declaring/declaration.ts'
import type { Attributes, Part } from '#kit/core/parts/part.ts'
import type { SelectionModel } from './selection-model.ts'

/** What an item part of a list takes for itself. */
export const listItemProps = {
  value: 'key',
  /** What the list reads of the item, if not the text that it shows. */
  label: 'string',
  keywords: kind<readonly string[]>('list'),
  disabled: 'boolean',
  /** The item's place in a list that renders only some of its items. */
  index: 'number',
  group: { kind: 'id', from: 'group.id' },
} as const

type ListInternal = { readonly listbox: Pick<ListNavigation, 'register'> }
type SelectableInternal = ListInternal & {
  readonly selection: Pick<SelectionModel, 'isSelected' | 'queueLabels'>
}
type ItemPart<Internal> = Part<ItemMeta, { readonly internal: Internal }>

/** Binds an item part: the list knows it for as long as it is rendered. */
export const registerListItem = (element: HTMLElement, part: ItemPart<ListInternal>): (() => void) =>
  part.api.internal.listbox.register(part.key, element, () => part.props)

/** The same for lists whose selected values show their labels elsewhere. */
export function registerSelectableItem(element: HTMLElement, part: ItemPart<SelectableInternal>): () => void {
  const { selection } = part.api.internal
  const unregister = registerListItem(element, part)
  if (selection.isSelected(part.key, part.props.value)) selection.queueLabels()
  return unregister
}

/** Names an item for `aria-activedescendant`. */
export const optionId = (id: string, key: string): string => `${id}-option-${escapeIdPart(key)}`

/** Tells screen readers the place of an item whose neighbours may not be rendered. */
export const positionAttrs = (index: number | undefined, count: () => number): Attributes =>
  index === undefined ? {} : { 'aria-posinset': String(index + 1), 'aria-setsize': String(count()) }
