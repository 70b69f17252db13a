import type { DefineSlot } from '#kit/core/declaring/declaration.ts'
import type { CommandApi } from './command-api.ts'
import type { CommandState } from './command-state.ts'

export const defineCommandSlot: DefineSlot<CommandState, CommandApi> = spec => spec
