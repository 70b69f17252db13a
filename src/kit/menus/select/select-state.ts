import { enumOption } from '#kit/behaviours/enum-option.ts'
import type { FilterFunction } from '#kit/behaviours/filter-items.ts'
import type { ListData } from '#kit/behaviours/list-data.ts'
import { emptyListing, type Listing } from '#kit/behaviours/list-listing.ts'
import type { ListAnnouncement } from '#kit/collections/list-parts/announce-results.ts'
import { type FieldState, fieldOptions, syncField } from '#kit/collections/list-parts/field-state.ts'
import { listValueOptions, type ListValueState, startListValue } from '#kit/collections/list-parts/list-value.ts'
import type { ListStatus } from '#kit/collections/list-parts/load-more.ts'
import { queryOptions, type QueryState } from '#kit/collections/list-parts/query-input.ts'
import type { HighlightDetails } from '#kit/collections/listbox/listbox.ts'
import { kind, type OptionParser, type OptionValues } from '#kit/core/declaration.ts'
import type { Lenient } from '#kit/core/lenient.ts'
import { popupOptions, type PopupState, startPopupState } from '#kit/overlays/popup/popup-state.ts'

type SelectFilter = 'contains' | 'startsWith' | FilterFunction | false
const parseFilter: OptionParser<SelectFilter | undefined> = enumOption(['contains', 'startsWith'], 'contains')

const { container, open, defaultOpen, onOpenChange, onOpenChangeComplete, modal, controller } = popupOptions
const { presentation, dismissible, onDismissAttempt } = popupOptions

export const selectOptions = {
  container,
  open,
  defaultOpen,
  onOpenChange,
  onOpenChangeComplete,
  modal,
  presentation,
  dismissible,
  onDismissAttempt,
  controller,
  ...listValueOptions,
  ...fieldOptions,
  ...queryOptions,
  autoComplete: 'string',
  placeholder: 'string',
  /** Shown in place of the items while the search field is blank. */
  emptyItems: kind<ListData>('value'),
  /** A function also ranks the items. */
  filter: parseFilter,
  status: kind<ListStatus>('string'),
  onLoadMore: kind<() => void>('callback'),
  announcement: kind<ListAnnouncement>('value'),
  loop: 'boolean',
  /** The focus stays on the trigger, which points at the highlighted item. */
  virtualFocus: 'boolean',
  onHighlight: kind<Lenient<[value: unknown, details: HighlightDetails], void>>('callback'),
} as const
export type SelectOptions = OptionValues<typeof selectOptions>

export type SelectState = PopupState &
  ListValueState &
  FieldState &
  QueryState &
  ReturnType<typeof fromOptions> & {
    highlighted: string | null
    /** The content is rendered ahead of its first opening, so that its items tell their labels. */
    prepared: boolean
    /** A list part stands in the content. */
    listed: boolean
    /** Whether a label part names the select; null until its parts have bound. */
    labeled: boolean | null
    pageLocale: string | null
    /** A search field is there. */
    searchable: boolean
    /** A screen reader opened the popup: it wants the real focus in the list. */
    focusInList: boolean
    /** Rises when item parts came or went. */
    mounts: number
    /** The content had time to render its items. */
    settled: boolean
    groupLabels: readonly string[]
    listing: Listing
  }

const fromOptions = (given: SelectOptions) => ({
  ...syncField(given),
  multiple: given.multiple ?? false,
  autoComplete: given.autoComplete,
  placeholder: given.placeholder,
  items: given.items,
  status: given.status ?? 'idle',
  virtualFocus: given.virtualFocus ?? false,
})

export const startSelect = (given: SelectOptions): SelectState => ({
  ...startPopupState(given),
  ...startListValue(given),
  ...fromOptions(given),
  formDisabled: false,
  highlighted: null,
  prepared: false,
  listed: false,
  labeled: null,
  pageLocale: null,
  query: given.query ?? given.defaultQuery ?? '',
  composingFrom: null,
  searchable: false,
  focusInList: false,
  mounts: 0,
  settled: false,
  groupLabels: [],
  listing: emptyListing,
})

export function syncSelect(given: SelectOptions): Partial<SelectState> {
  const { open: isOpen, value, query } = given
  return {
    ...fromOptions(given),
    ...(isOpen !== undefined && { open: isOpen }),
    ...(value !== undefined && { value }),
    ...(query !== undefined && { query }),
  }
}

/** Whether the focus stays on the search field or the trigger while the list is used. */
export const hasVirtualFocus = ({ searchable, virtualFocus, focusInList }: SelectState) =>
  (searchable || virtualFocus) && !focusInList
