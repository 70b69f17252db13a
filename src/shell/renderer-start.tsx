import type { ErrorInfo } from 'react'
import { createRoot } from 'react-dom/client'
import { connect } from '#src/backend/backend.ts'
import { PRODUCTION_BACKEND } from '#bridge/backend-addresses.ts'
import { keepPressesAimed } from '#kit/behaviours/aimed-presses.ts'
import { keepPressesMeant } from '#kit/behaviours/meant-presses.ts'
import { registerShortcut } from '#kit/behaviours/shortcut-registry.ts'
import { registerRoomProperties } from '#kit/overlays/placement/room-properties.ts'
import { watchLostFocus } from '#kit/overlays/popup/focus/lost-focus.ts'
import { registerRootProperties } from '#kit/scrolling/scroll-area/root-properties.ts'
import { watchUndo } from '#kit/text-entry/field-undo.ts'
import { AppRoot } from './frame/app-root.tsx'
import { focusHome, leaveComposer } from './frame/focus-home.ts'
import { accountAdapter } from '#src/host/account-adapter.ts'
import { awaitPlace } from '#src/host/arrival.ts'
import { getDisplayMediaSource } from '#src/host/display-media-source.ts'
import { hostAdapter } from '#src/host/host-adapter.ts'
import { hearCommands } from '#src/host/host-commands.ts'
import { registerHost } from '#src/host/host.ts'
import { watchOutdatedPage } from '#src/host/outdated-page.ts'
import { isMac } from '#src/host/platform.ts'
import { reportClientError } from '#src/host/reporting/client-errors.ts'
import { startErrorMonitor } from '#src/host/reporting/error-monitor.ts'
import { webAccount } from '#src/host/web-account.ts'

/** Starts the main window's page. What it connects to answers while the first picture is drawn. */
export function rendererStart(): void {
  document.documentElement.classList.toggle('mac', isMac)
  document.title = 'harborloom'
  // The kit would do so later, when the browser had to restyle the whole page for it.
  registerRootProperties()
  registerRoomProperties()

  const host = globalThis.quorvex
  if (host) {
    globalThis.getDisplayMediaSource = getDisplayMediaSource
    registerHost(hostAdapter)
    hearCommands(host)
    connect(host.backend ?? PRODUCTION_BACKEND, accountAdapter)
  } else {
    // A browser got the page from the backend itself.
    connect(location.origin, webAccount)
    watchOutdatedPage()
  }
  void startErrorMonitor()
  watchLostFocus(document, focusHome)
  watchUndo(document)
  keepPressesAimed()
  keepPressesMeant()
  registerShortcut('mod+f', leaveComposer, { passive: true }) // the first one: any search on the page goes before it

  if (/^(?:#\/(?:channels\/.*)?)?$/.test(location.hash)) awaitPlace()

  const root = document.getElementById('root')
  if (root) createRoot(root, { onCaughtError: reportDrawingError }).render(<AppRoot />)
}

/** Reports an error that has broken a screen, with the component in which it happened. */
function reportDrawingError(error: unknown, { componentStack = '' }: ErrorInfo): void {
  console.error(error)
  const [component] = (componentStack ?? '').trim().split('\n', 1)
  reportClientError(error instanceof Error ? error : String(error), { culprit: component || 'ErrorBoundary' })
}
