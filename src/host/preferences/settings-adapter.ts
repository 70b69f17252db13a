import { useSyncExternalStore } from 'react'
import { defaultToaster } from '#kit/overlays/toast/toaster.ts'
import type { Stop } from '#src/lib/listeners.ts'
import { valueStore } from '#src/lib/value-store.ts'
import { settingsSchema, type Settings } from '#bridge/settings.ts'
import { setHostStore, watchHostStore } from '../host-stores.ts'

type SettingsState = 'loading' | 'ready' | 'failed'

const state = valueStore<SettingsState>('loading')
/** Whether the page knows the person's settings. The first outcome holds. */
export const settingsState = state.get
export const useSettingsState = () => useSyncExternalStore(state.subscribe, settingsState)

const settle = (outcome: SettingsState) => {
  if (state.get() === 'loading') state.set(outcome)
}

let stored: Settings | undefined
/** Changes on their way to the main process. What it tells meanwhile is from before them. */
const unsaved = new Set<Partial<Settings>>()
const current = (settings: Settings): Settings => Object.assign({}, settings, ...unsaved)

/** The settings in the main process. */
export const settingsAdapter = {
  watch: (listener: (settings: Settings) => void): Stop =>
    watchHostStore(
      'settings',
      value => {
        const settings = settingsSchema.safeParse(value).data
        if (!settings) return settle('failed')
        stored = settings
        listener(current(settings))
        settle('ready')
      },
      () => settle('failed'),
    ),

  /** They are always written whole, so nothing is written before they are known. */
  async save(patch: Partial<Settings>): Promise<void> {
    if (!stored) return
    unsaved.add(patch)
    const answer = await setHostStore('settings', current(stored)).catch(() => undefined) // refused
    unsaved.delete(patch)
    if (!answer) return
    stored = { ...stored, ...patch }
    if (!answer.ok)
      defaultToaster.error({
        id: 'unsaved-settings',
        title: "This computer couldn't save your settings.",
        description: 'They hold until you quit harborloom.',
      })
  },
}
