import type { ListFilter } from '#kit/behaviours/filter-items.ts'
import type { ListData } from '#kit/behaviours/list-data.ts'
import { emptyListing, type Listing } from '#kit/behaviours/list-listing.ts'
import { type ComponentContext, kind, type OptionParser, type OptionValues } from '#kit/core/declaring/declaration.ts'
import type { Lenient } from '#kit/core/declaring/lenient.ts'
import { popupOptions, type PopupState, startPopupState } from '#kit/overlays/popup/popup-state.ts'
import type { HighlightDetails } from '../listbox/listbox.ts'
import type { ListAnnouncement } from './announce-results.ts'
import { type FieldState, fieldOptions, syncField } from './field-state.ts'
import { listValueOptions, type ListValueState, startListValue } from './list-value.ts'
import type { ListStatus } from './load-more.ts'
import { queryOptions, type QueryState } from './query-input.ts'

const { container, open, defaultOpen, onOpenChange, onOpenChangeComplete, modal, controller } = popupOptions
const { presentation, dismissible, onDismissAttempt } = popupOptions

/** The options of a picker: a form control whose value is picked from a list in a popup, as selects and comboboxes are. */
export const pickerOptions = {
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
  /** Shown in place of the items while the text field is blank. */
  emptyItems: kind<ListData>('value'),
  status: kind<ListStatus>('string'),
  onLoadMore: kind<() => void>('callback'),
  announcement: kind<ListAnnouncement>('value'),
  loop: 'boolean',
  onHighlight: kind<Lenient<[value: unknown, details: HighlightDetails], void>>('callback'),
} as const
type PickerOptions = OptionValues<typeof pickerOptions>

/** Each picker says itself by what its list can be filtered. */
type FilterOption = { readonly filter: OptionParser<ListFilter | undefined> }
export type PickerContext = ComponentContext<typeof pickerOptions & FilterOption, PickerState>

export type PickerState = PopupState &
  ListValueState &
  FieldState &
  QueryState & {
    items: ListData | undefined
    emptyItems: ListData | undefined
    status: ListStatus
    highlighted: string | null
    /** A screen reader opened the popup: it wants the real focus in the list. */
    focusInList: boolean
    /** A list part stands in the content. */
    listed: boolean
    pageLocale: string | null
    /** Rises when item parts came or went. */
    mounts: number
    /** The content had time to render its items. */
    settled: boolean
    /** The content is rendered while it is closed, so that its items tell their labels. */
    prepared: boolean
    groupLabels: readonly string[]
    listing: Listing
  }

export const startPicker = (given: PickerOptions): PickerState => ({
  ...startPopupState(given),
  ...startListValue(given),
  ...fromOptions(given),
  formDisabled: false,
  query: given.query ?? given.defaultQuery ?? '',
  composingFrom: null,
  highlighted: null,
  focusInList: false,
  listed: false,
  pageLocale: null,
  mounts: 0,
  settled: false,
  prepared: false,
  groupLabels: [],
  listing: emptyListing,
})

export function syncPicker(given: PickerOptions): Partial<PickerState> {
  const { open: isOpen, value, query } = given
  return {
    ...fromOptions(given),
    ...(isOpen !== undefined && { open: isOpen }),
    ...(value !== undefined && { value }),
    ...(query !== undefined && { query }),
  }
}

const fromOptions = (given: PickerOptions) => ({
  ...syncField(given),
  multiple: given.multiple ?? false,
  items: given.items,
  emptyItems: given.emptyItems,
  status: given.status ?? 'idle',
})
