import { enumOption } from '#kit/behaviours/enum-option.ts'
import type { FieldName } from '#kit/behaviours/field-name.ts'
import type { ListFilter } from '#kit/behaviours/filter-items.ts'
import type { ListData } from '#kit/behaviours/list-data.ts'
import { emptyListing, type Listing } from '#kit/behaviours/list-listing.ts'
import { kind, type OptionParser, type OptionValues } from '#kit/core/declaration.ts'
import type { Lenient } from '#kit/core/lenient.ts'
import { popupOptions, type PopupState, startPopupState } from '#kit/overlays/popup/popup-state.ts'
import type { ListAnnouncement } from '../list-parts/announce-results.ts'
import { type FieldState, fieldOptions, syncField } from '../list-parts/field-state.ts'
import { listValueOptions, type ListValueState, startListValue } from '../list-parts/list-value.ts'
import type { ListStatus } from '../list-parts/load-more.ts'
import { queryOptions, type QueryState } from '../list-parts/query-input.ts'
import type { HighlightDetails } from '../listbox/listbox.ts'

/** With true the best match is highlighted; the others also highlight an item while nothing is typed. */
type AutoHighlight = boolean | 'always' | 'selected'
const parseFilter: OptionParser<ListFilter | undefined> = enumOption(['contains', 'startsWith'], 'contains')
const parseAutoHighlight: OptionParser<AutoHighlight | undefined> = text => {
  if (text === null || text === undefined) return undefined
  return text === 'always' || text === 'selected' ? text : text !== 'false'
}

const { container, open, defaultOpen, onOpenChange, onOpenChangeComplete, modal, controller } = popupOptions
const { presentation, dismissible, onDismissAttempt } = popupOptions

export const comboboxOptions = {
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
  /** The most values that can be selected. */
  maxSelected: 'number',
  /** Shown in place of the items while the field is blank. */
  emptyItems: kind<ListData>('value'),
  /** A function also ranks the items. */
  filter: parseFilter,
  autoHighlight: parseAutoHighlight,
  /** Where several values can be selected, the typed text stays after each choice. */
  keepQuery: 'boolean',
  /** Text that is no item's label can become a value. */
  allowCustomValue: 'boolean',
  status: kind<ListStatus>('string'),
  onLoadMore: kind<() => void>('callback'),
  announcement: kind<ListAnnouncement>('value'),
  loop: 'boolean',
  onHighlight: kind<Lenient<[value: unknown, details: HighlightDetails], void>>('callback'),
} as const
export type ComboboxOptions = OptionValues<typeof comboboxOptions>

export type ComboboxState = PopupState &
  ListValueState &
  FieldState &
  QueryState &
  ReturnType<typeof fromOptions> & {
    /** The text was typed; else it shows the value. */
    dirty: boolean
    highlighted: string | null
    /** A screen reader opened the popup: it wants the real focus in the list. */
    focusInList: boolean
    /** A list part stands in the content. */
    listed: boolean
    labeled: boolean
    fieldName: FieldName | null
    /** The field stands on the page, not in the popup. */
    inlineInput: boolean
    pageLocale: string | null
    /** Rises when item parts came or went. */
    mounts: number
    /** The content had time to render its items. */
    settled: boolean
    /** The closed content is rendered, so that its items tell their labels. */
    prepared: boolean
    groupLabels: readonly string[]
    listing: Listing
  }

const fromOptions = (given: ComboboxOptions) => ({
  ...syncField(given),
  multiple: given.multiple ?? false,
  maxSelected: given.maxSelected,
  items: given.items,
  status: given.status ?? 'idle',
})

export const startCombobox = (given: ComboboxOptions): ComboboxState => ({
  ...startPopupState(given),
  ...startListValue(given),
  ...fromOptions(given),
  formDisabled: false,
  query: given.query ?? given.defaultQuery ?? '',
  composingFrom: null,
  dirty: false,
  highlighted: null,
  focusInList: false,
  listed: false,
  labeled: false,
  fieldName: null,
  inlineInput: false,
  pageLocale: null,
  mounts: 0,
  settled: false,
  prepared: false,
  groupLabels: [],
  listing: emptyListing,
})

export function syncCombobox(given: ComboboxOptions): Partial<ComboboxState> {
  const { open: isOpen, value, query } = given
  return {
    ...fromOptions(given),
    ...(isOpen !== undefined && { open: isOpen }),
    ...(value !== undefined && { value }),
    ...(query !== undefined && { query }),
  }
}

/** What filters the list: typed text, never the label that merely shows the value. */
export const filterQueryOf = ({ composingFrom, multiple, dirty, query }: ComboboxState): string =>
  composingFrom ?? (multiple || dirty ? query : '')
