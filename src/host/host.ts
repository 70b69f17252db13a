import { bindPreferences } from './preferences/preferences.ts'
import type { HostAdapter } from './host-adapter.ts'

let host: HostAdapter | undefined

/** The desktop application around the page; none in a browser. */
export const getHost = (): HostAdapter | undefined => host

/** Called once, when the page starts. */
export function registerHost(adapter: HostAdapter): void {
  host = adapter
  bindPreferences(adapter.prefs)
}

export const getScreenAccess = async (): Promise<string> => (await host?.screenAccess()) ?? 'unknown'
