import type { ListData, ListItem } from '#kit/behaviours/list-data.ts'
import type { ChangeDetails } from '#kit/core/state/change.ts'
import { type ComponentContext, kind, type OptionValues } from '#kit/core/declaring/declaration.ts'
import { deriveFromOptions } from '#kit/core/declaring/derive.ts'
import type { Lenient } from '#kit/core/declaring/lenient.ts'

/** The options by which a list component holds one value, or several. */
export const listValueOptions = {
  value: kind<unknown>('string'),
  defaultValue: kind<unknown>('string'),
  onValueChange: kind<Lenient<[value: unknown, details: ChangeDetails], void>>('callback'),
  multiple: 'boolean',
  items: kind<ListData>('value'),
  itemToValue: kind<Lenient<[value: unknown], string>>('value'),
  itemToLabel: kind<Lenient<[value: unknown], string>>('value'),
  isItemEqualToValue: kind<Lenient<[item: unknown, value: unknown], boolean>>('value'),
} as const
export type ListValueOptions = OptionValues<typeof listValueOptions>

export type ListValueState = {
  /** One value or null; a list of values while `multiple`. */
  value: unknown
  /** What a form reset goes back to. */
  initial: unknown
  multiple: boolean
  /** Rises when a label becomes known. */
  labels: number
}

/** The same options as a page gives them, typed by its values. */
export type ListValueProps<Value = string> = (
  | {
      readonly multiple?: false
      readonly value?: Value | null
      readonly defaultValue?: Value | null
      onValueChange?(value: Value | null, details: ChangeDetails): void
    }
  | {
      readonly multiple: true
      readonly value?: readonly Value[]
      readonly defaultValue?: readonly Value[]
      onValueChange?(value: readonly Value[], details: ChangeDetails): void
    }
) & {
  readonly items?: ListData<ListItem & { readonly value: Value }>
  /** The text that identifies a value. */
  itemToValue?(value: Value): string
  itemToLabel?(value: Value): string
  isItemEqualToValue?(item: Value, value: Value): boolean
}

export const emptyValue = (multiple: boolean): unknown => (multiple ? [] : null)

export function startListValue({ value, defaultValue, multiple = false }: ListValueOptions): ListValueState {
  const initial = defaultValue ?? emptyValue(multiple)
  return { value: value ?? initial, initial, multiple, labels: 0 }
}

/** Keeps the values when the page switches between one and several. */
export function followMultiple(context: ComponentContext<typeof listValueOptions, ListValueState>) {
  deriveFromOptions(context, ['value', 'initial'], ({ multiple }, state, { value }) => {
    if (multiple === undefined || multiple === state.multiple) return undefined
    const convert = multiple ? asList : firstOf
    const initial = convert(state.initial)
    return value === undefined ? { initial, value: convert(state.value) } : { initial }
  })
}

/** The values of a single or a multiple selection. */
export const asList = (value: unknown): readonly unknown[] => {
  if (Array.isArray(value)) return value
  return value === null || value === undefined ? [] : [value]
}

const firstOf = (value: unknown): unknown => (Array.isArray(value) ? ((value[0] as unknown) ?? null) : value)
