import type { DefineSlot } from '#kit/core/declaring/declaration.ts'
import type { SelectApi } from './select-api.ts'
import type { SelectState } from './select-state.ts'

export const defineSelectSlot: DefineSlot<SelectState, SelectApi> = spec => spec
