import { useSyncExternalStore } from 'react'
import type { Stop } from '#src/lib/listeners.ts'
import { valueStore } from '#src/lib/value-store.ts'
import { initialSettings, type Settings } from '#bridge/settings.ts'

export type Preferences = Settings

/** Where preferences are kept; a browser has no such place. */
type PreferencesAdapter = {
  watch(listener: (stored: Preferences) => void): Stop
  save(patch: Partial<Preferences>): void
}

/** These hold until the stored ones are known. Shortcuts that work everywhere are the desktop application's. */
export const defaultPreferences: Preferences = {
  ...initialSettings,
  muteShortcut: '',
  deafenShortcut: '',
  disconnectShortcut: '',
}

const preferences = valueStore(defaultPreferences)
let adapter: PreferencesAdapter | undefined

export const getPreferences = preferences.get
export const subscribePreferences = preferences.subscribe
export const usePreferences = (): Preferences => useSyncExternalStore(subscribePreferences, getPreferences)

/** Changes them for this page only, until the stored ones come again. */
export const patchPreferences = (patch: Partial<Preferences>): void =>
  preferences.set({ ...preferences.get(), ...patch })

export function savePreferences(patch: Partial<Preferences>): void {
  patchPreferences(patch)
  adapter?.save(patch)
}

/** Called once, when the page starts. */
export function bindPreferences(stored: PreferencesAdapter): void {
  adapter = stored
  adapter.watch(value => preferences.set({ ...defaultPreferences, ...value }))
}
