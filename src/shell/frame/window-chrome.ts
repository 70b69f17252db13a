import { createContext, use } from 'react'
import { openSettings } from '#src/navigation/settings-location.ts'
import type { ShellState } from '#bridge/shell-state.ts'
import { bridge, fire } from '#src/host/bridge.ts'
import { getHost } from '#src/host/host.ts'
import { isMac } from '#src/host/platform.ts'

/** What the window's frame offers the screens in it. */
export type WindowChrome = ReturnType<typeof windowChrome>

export const WindowChromeContext = createContext<WindowChrome | undefined>(undefined)

export function useWindowChrome(): WindowChrome {
  const chrome = use(WindowChromeContext)
  if (!chrome) throw new Error('useWindowChrome must be called inside <UpdateBanner>')
  return chrome
}

/** Of the shell's state nothing is known at first, and in a browser never. */
export const windowChrome = (shell: ShellState | undefined) => ({
  canGoBack: shell?.canGoBack,
  canGoForward: shell?.canGoForward,
  onBack: () => history.back(),
  onForward: () => history.forward(),
  onSettings: () => openSettings(),

  /** The version, or the page bundle, that is ready. */
  update: shell?.update ?? null,
  updateStatus: shell?.updateStatus ?? null,
  onRetryUpdate: () => fire(bridge.shell.retryUpdate()),
  onUpdate: () => fire(bridge.shell.installUpdate()),

  /** The system draws its window buttons over the page. */
  trafficLights: hasMacWindow() && !shell?.fullscreen,
  /** The system's material shines through the page. */
  glass: hasMacWindow() && !shell?.fullscreen,
  separateTitleBar: !isMac,
})

/** A browser on the same system has a window of its own. */
const hasMacWindow = () => isMac && getHost() !== undefined
