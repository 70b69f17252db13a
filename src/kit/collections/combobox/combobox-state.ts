import { enumOption } from '#kit/behaviours/enum-option.ts'
import type { FieldName } from '#kit/behaviours/field-name.ts'
import type { ListFilter } from '#kit/behaviours/filter-items.ts'
import type { OptionParser, OptionValues } from '#kit/core/declaring/declaration.ts'
import { pickerOptions, type PickerState, startPicker, syncPicker } from '../list-parts/picker-state.ts'

/** With true the best match is highlighted; the others also highlight an item while nothing is typed. */
type AutoHighlight = boolean | 'always' | 'selected'
const parseFilter: OptionParser<ListFilter | undefined> = enumOption(['contains', 'startsWith'], 'contains')
const parseAutoHighlight: OptionParser<AutoHighlight | undefined> = text => {
  if (text === null || text === undefined) return undefined
  return text === 'always' || text === 'selected' ? text : text !== 'false'
}

export const comboboxOptions = {
  ...pickerOptions,
  /** The most values that can be selected. */
  maxSelected: 'number',
  /** A function also ranks the items. */
  filter: parseFilter,
  autoHighlight: parseAutoHighlight,
  /** Where several values can be selected, the typed text stays after each choice. */
  keepQuery: 'boolean',
  /** Text that is no item's label can become a value. */
  allowCustomValue: 'boolean',
} as const
export type ComboboxOptions = OptionValues<typeof comboboxOptions>

export type ComboboxState = PickerState & {
  maxSelected: number | undefined
  /** The text was typed; else it shows the value. */
  dirty: boolean
  labeled: boolean
  fieldName: FieldName | null
  /** The field stands on the page, not in the popup. */
  inlineInput: boolean
}

export const startCombobox = (given: ComboboxOptions): ComboboxState => ({
  ...startPicker(given),
  maxSelected: given.maxSelected,
  dirty: false,
  labeled: false,
  fieldName: null,
  inlineInput: false,
})

export const syncCombobox = (given: ComboboxOptions): Partial<ComboboxState> => ({
  ...syncPicker(given),
  maxSelected: given.maxSelected,
})

/** What filters the list: typed text, never the label that merely shows the value. */
export const filterQueryOf = ({ composingFrom, multiple, dirty, query }: ComboboxState): string =>
  composingFrom ?? (multiple || dirty ? query : '')
