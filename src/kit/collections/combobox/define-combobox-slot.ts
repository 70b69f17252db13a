import type { DefineSlot } from '#kit/core/declaring/declaration.ts'
import type { ComboboxApi } from './combobox-api.ts'
import type { ComboboxState } from './combobox-state.ts'

export const defineComboboxSlot: DefineSlot<ComboboxState, ComboboxApi> = spec => spec
