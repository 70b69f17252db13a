import type { DefineSlot } from '#kit/core/declaring/declaration.ts'
import type { MenuApi } from './menu-internal.ts'
import type { MenuState } from './menu-state.ts'

export const defineMenuSlot: DefineSlot<MenuState, MenuApi> = spec => spec
