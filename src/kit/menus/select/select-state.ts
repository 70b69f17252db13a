import { enumOption } from '#kit/behaviours/enum-option.ts'
import type { FilterFunction } from '#kit/behaviours/filter-items.ts'
import { pickerOptions, type PickerState, startPicker, syncPicker } from '#kit/collections/list-parts/picker-state.ts'
import type { ComponentContext, OptionParser, OptionValues } from '#kit/core/declaring/declaration.ts'

type SelectFilter = 'contains' | 'startsWith' | FilterFunction | false
const parseFilter: OptionParser<SelectFilter | undefined> = enumOption(['contains', 'startsWith'], 'contains')

export const selectOptions = {
  ...pickerOptions,
  autoComplete: 'string',
  placeholder: 'string',
  /** A function also ranks the items. */
  filter: parseFilter,
  /** The focus stays on the trigger, which points at the highlighted item. */
  virtualFocus: 'boolean',
} as const
export type SelectOptions = OptionValues<typeof selectOptions>
export type SelectContext = ComponentContext<typeof selectOptions, SelectState>

export type SelectState = PickerState &
  ReturnType<typeof fromOptions> & {
    /** Whether a label part names the select; null until its parts have bound. */
    labeled: boolean | null
    /** A search field is there. */
    searchable: boolean
  }

const fromOptions = ({ autoComplete, placeholder, virtualFocus = false }: SelectOptions) => ({
  autoComplete,
  placeholder,
  virtualFocus,
})

export const startSelect = (given: SelectOptions): SelectState => ({
  ...startPicker(given),
  ...fromOptions(given),
  labeled: null,
  searchable: false,
})

export const syncSelect = (given: SelectOptions): Partial<SelectState> => ({
  ...syncPicker(given),
  ...fromOptions(given),
})

/** Whether the focus stays on the search field or the trigger while the list is used. */
export const hasVirtualFocus = ({ searchable, virtualFocus, focusInList }: SelectState) =>
  (searchable || virtualFocus) && !focusInList
