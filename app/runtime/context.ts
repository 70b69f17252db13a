import type { App, BrowserWindow } from 'electron'
import type { HeldKeys } from './keys.ts'
import type { StoreService, StoreTable } from './stores.ts'
import type { WindowName, WindowOptions } from './windows.ts'

/** What the runtime hands to the application's hooks and to its menu and tray items. */
export type RuntimeContext<Stores extends StoreTable = StoreTable> = {
  readonly app: App
  /** Shows a number, a dot or nothing at the application's icon. */
  readonly badge: (value?: number | 'dot') => void
  /** Builds the application menu and the tray again. */
  readonly menu: { readonly refresh: () => void }
  readonly windows: {
    /** Opens the window, or shows the one that is open; done when its page has loaded. */
    readonly open: (name: WindowName, options?: WindowOptions) => Promise<void>
    readonly main: () => { readonly window: BrowserWindow } | undefined
  }
  readonly stores: StoreService<Stores>
  /** Sends the message `event` to one window, if it is open. */
  readonly events: {
    readonly emit: (channel: string, data: unknown, to: { readonly window: WindowName }) => void
  }
  readonly keys: HeldKeys
}
