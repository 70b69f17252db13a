import type { BrowserWindow, BrowserWindowConstructorOptions } from 'electron'

export const WINDOWS = ['main'] as const
export type WindowName = (typeof WINDOWS)[number]

export type WindowDefinition = Omit<BrowserWindowConstructorOptions, 'webPreferences'> & {
  readonly rememberBounds?: boolean
}

export type WindowOptions = { readonly query?: Readonly<Record<string, string>> }

export type CreatedWindow = {
  readonly name: WindowName
  readonly window: BrowserWindow
  /** Runs the function when the window is gone. */
  readonly onDispose: (dispose: () => void) => void
}

export const defineWindow = (definition: WindowDefinition = {}): WindowDefinition => definition
