import { BrowserWindow, type BrowserWindowConstructorOptions } from 'electron'
import { readWindowBounds, windowOptionsFromBounds } from './bounds.ts'
import { BRIDGE_SCRIPT } from './built-files.ts'
import type { JsonFile } from './json-file.ts'
import { loadPage, pageUrl } from './load-page.ts'
import { rememberBounds } from './remember-bounds.ts'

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

export type Windows = ReturnType<typeof createWindows>

export const defineWindow = (definition: WindowDefinition = {}): WindowDefinition => definition

type Setup = {
  readonly definitions: Readonly<Record<WindowName, WindowDefinition>>
  readonly bounds: JsonFile
  /** Handed to the bridge script. */
  readonly arguments: readonly string[]
  /** Runs before the window's page loads. */
  readonly created: (window: CreatedWindow) => void
}

/** The open windows by name. */
export function createWindows(setup: Setup) {
  const windows = new Map<WindowName, BrowserWindow>()
  /** A page that still loads hears nothing of what it is told. */
  const loads = new WeakMap<BrowserWindow, Promise<void>>()

  const find = (name: WindowName) => {
    const window = windows.get(name)
    return window?.isDestroyed() ? undefined : window
  }

  /** Opens the window, or shows the one that is open; done when its page has loaded. */
  async function open(name: WindowName, { query }: WindowOptions = {}): Promise<void> {
    const url = pageUrl(name, query)
    const shown = find(name)
    if (!shown) return load(make(name), url)
    // One whose page has crashed again and again would only come forward empty.
    if (query || shown.webContents.isCrashed()) await load(shown, url)
    if (shown.isDestroyed()) return
    bringForward(shown)
    await loads.get(shown)?.catch(() => {}) // who began it hears of a failure
  }

  function load(window: BrowserWindow, url: string): Promise<void> {
    const loading = loadPage(window, url)
    loads.set(window, loading)
    return loading
  }

  function make(name: WindowName): BrowserWindow {
    const { rememberBounds: remembers, ...options } = setup.definitions[name]
    const bounds = remembers ? readWindowBounds(setup.bounds.get(name)) : undefined
    const window = new BrowserWindow({
      ...(process.platform === 'darwin' && MAC_FRAME),
      ...options,
      ...windowOptionsFromBounds(bounds),
      webPreferences: {
        preload: BRIDGE_SCRIPT,
        additionalArguments: [...setup.arguments],
        sandbox: true,
        contextIsolation: true,
        nodeIntegration: false,
        webviewTag: false,
        safeDialogs: true,
        navigateOnDragDrop: false,
      },
    })
    if (bounds?.maximized && !bounds.fullScreen) window.maximize()
    windows.set(name, window)

    window.webContents.on('will-attach-webview', event => event.preventDefault())
    window.webContents.setWindowOpenHandler(() => ({ action: 'deny' }))
    const disposals = remembers ? [rememberBounds(window, name, setup.bounds)] : []
    window.once('closed', () => {
      if (windows.get(name) === window) windows.delete(name)
      for (const dispose of disposals) dispose()
    })
    setup.created({ name, window, onDispose: dispose => void disposals.push(dispose) })
    return window
  }

  return {
    open,
    main: () => {
      const window = find('main')
      return window && { window }
    },
    /** The name of the window whose page has this id. */
    nameOf: (contentsId: number): WindowName | undefined =>
      WINDOWS.find(name => find(name)?.webContents.id === contentsId),
    /** False when the window isn't open. */
    send(name: WindowName, channel: string, ...args: unknown[]): boolean {
      const contents = find(name)?.webContents
      if (!contents || contents.isDestroyed()) return false
      contents.send(channel, ...args)
      return true
    },
  }
}

function bringForward(window: BrowserWindow): void {
  if (window.isMinimized()) window.restore()
  window.show()
  window.focus()
}

/** The page draws its own title bar, and the system's material shows through it. */
const MAC_FRAME: BrowserWindowConstructorOptions = {
  titleBarStyle: 'hidden',
  trafficLightPosition: { x: 16, y: 23 },
  vibrancy: 'under-window',
  visualEffectState: 'followWindow',
  backgroundColor: '#00000000',
}
