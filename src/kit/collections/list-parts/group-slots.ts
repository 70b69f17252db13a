import { addToListKey } from '#kit/behaviours/batch-set.ts'
import { escapeIdPart } from '#kit/behaviours/escape-id-part.ts'
import type { ListListing } from '#kit/behaviours/list-listing.ts'
import type { SlotSpec } from '#kit/core/declaring/declaration.ts'
import type { AttrView } from '#kit/core/parts/part.ts'

type GroupState = { groupLabels: readonly string[] }
type FilteredApi = {
  readonly internal: { readonly listbox: Pick<ListListing, 'groupMatches'>; readonly filterQuery: () => string }
}
const groupProps = { id: 'id' } as const
const groupLabelProps = {
  id: { kind: 'id', from: 'group', required: true },
  group: { kind: 'id', from: 'group.id', required: true },
} as const

/** A group of items that a query can empty. */
export const groupSlot = {
  props: groupProps,
  role: 'group',
  attrs: (state, view) => ({
    'aria-labelledby': groupLabelOf(state, view),
    hidden: view.api.internal.listbox.groupMatches(view.key) ? null : '',
  }),
} satisfies SlotSpec<GroupState, FilteredApi, typeof groupProps>

/** What names a group, once its label is there. */
export const groupLabelOf = ({ groupLabels }: GroupState, { id, key }: Pick<AttrView, 'id' | 'key'>): string | null =>
  groupLabels.includes(key) ? `${id}-group-${escapeIdPart(key)}` : null

export const groupLabelSlot = {
  props: groupLabelProps,
  attrs: (_, { id, props }) => ({ id: `${id}-group-${escapeIdPart(props.group ?? '')}` }),
  bind: (_, { store, props }) => addToListKey(store, 'groupLabels', props.group ?? ''),
} satisfies SlotSpec<GroupState, unknown, typeof groupLabelProps>

/** A line between items, which means nothing among those that a query leaves. */
export const separatorSlot = {
  role: 'none',
  attrs: ({ items }, { api }) => ({
    'aria-hidden': 'true',
    hidden: api.internal.filterQuery().trim() && !items ? '' : null,
  }),
} satisfies SlotSpec<{ items?: unknown }, FilteredApi>
