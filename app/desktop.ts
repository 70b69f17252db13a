import type { Settings } from '../shells/desktop/bridge/settings.ts'
import type { AppContext } from './stores/stores.ts'

/** Brings the main window forward, and opens it when there is none. */
export const show = (context: AppContext): Promise<void> => context.windows.open('main')

export function settingsOf(context: AppContext | undefined): Settings {
  if (!context) throw new Error('Settings are read after ready()')
  return context.stores.get('settings')
}
