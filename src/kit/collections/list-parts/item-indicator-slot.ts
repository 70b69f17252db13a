import { enterFresh } from '#kit/behaviours/transitions.ts'
import type { SlotSpec } from '#kit/core/declaring/declaration.ts'

type SelectionApi = { readonly internal: { readonly isSelected: (key: string) => boolean } }
const props = {
  item: { kind: 'value', from: 'item.value', required: true },
  keepMounted: 'boolean',
  id: 'id',
} as const

/** Marks the selected items. */
export const itemIndicatorSlot = {
  props,
  present: (_, view) => view.props.keepMounted === true || isSelected(view),
  state: (_, view) => ({ selected: isSelected(view) }),
  attrs: (_, view) => ({ 'aria-hidden': 'true', 'data-selected': isSelected(view) ? '' : null }),
  bind: (element, part) => (isSelected(part) ? enterFresh(element) : undefined),
} satisfies SlotSpec<object, SelectionApi, typeof props>

const isSelected = ({ api, props: { item } }: { readonly api: SelectionApi; readonly props: { item?: unknown } }) =>
  typeof item === 'string' && api.internal.isSelected(item)
