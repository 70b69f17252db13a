import { initialSettings, settingsSchema } from '#bridge/settings.ts'
import { initialShellState, shellStateSchema } from '#bridge/shell-state.ts'
import type { RuntimeContext } from '../runtime/context.ts'
import { defineStore } from '../runtime/stores.ts'

export const stores = {
  settings: defineStore({ schema: settingsSchema, initial: initialSettings, lasting: ['drafts'] }),
  shell: defineStore({ schema: shellStateSchema, initial: initialShellState, persist: false }),
}

/** The runtime's context with this application's stores. */
export type AppContext = RuntimeContext<typeof stores>
