import { app } from 'electron'
import type { Settings } from '#bridge/settings.ts'
import { backendTitle } from '../../backend.ts'
import type { CreatedWindow } from '../../runtime/windows.ts'
import type { Shell } from '../../shell.ts'
import { keepPageInside } from './outside-links.ts'
import { watchPageHealth, type PageBundle } from './page-health.ts'
import { colourTitleBar } from './title-bar.ts'

type Around = {
  readonly settings: () => Settings
  readonly shell: Pick<Shell, 'update' | 'send'>
  readonly pages: PageBundle
  readonly isQuitting: () => boolean
  /** Another room may be on screen, or none. */
  readonly recount: () => void
  readonly openLink: (text: string) => void
}

/** Where the person is, once the page that told of it is gone. */
const NOWHERE = { voice: null, rings: [], activity: null, path: '/' }

/** A page that is being left may still take a key with it. */
const LEAVES_MS = 1_000

/** What the application does with its main window, from before its page loads until it is gone. */
export function tendMainWindow({ window, onDispose }: CreatedWindow, around: Around): void {
  const { settings, shell, pages, isQuitting, recount, openLink } = around
  const { webContents: page } = window

  onDispose(colourTitleBar(window))
  onDispose(watchPageHealth(page, pages))
  keepPageInside(page, openLink)

  window.on('close', event => {
    if (isQuitting() || !settings().closeToTray) return
    event.preventDefault()
    if (process.platform !== 'darwin' || !window.isFullScreen()) return window.hide()
    // A full-screen window that macOS hides leaves a black screen behind.
    window.once('leave-full-screen', () => window.hide())
    window.setFullScreen(false)
  })
  window.on('focus', recount)
  window.on('blur', recount)
  window.on('show', recount)
  window.on('hide', recount)
  window.on('minimize', recount)
  window.on('restore', recount)

  const showFullScreen = () => shell.update({ fullscreen: window.isFullScreen() })
  window.on('enter-full-screen', showFullScreen)
  window.on('leave-full-screen', showFullScreen)
  showFullScreen()

  if (!app.isPackaged) {
    window.setTitle(backendTitle('harborloom'))
    window.on('page-title-updated', (event, title) => {
      event.preventDefault()
      window.setTitle(backendTitle(title))
    })
  }

  let searchedAt = -Infinity
  let loadsSince = 0
  page.on('did-start-navigation', ({ isMainFrame, isSameDocument }) => {
    if (isMainFrame && !isSameDocument) loadsSince = performance.now() - LEAVES_MS
  })
  page.on('before-input-event', (_event, { type, key, code, control, meta }) => {
    // Other alphabets know these keys only by their place.
    const isSearch = /^[kf]$/i.test(key) || /^Key[KF]$/.test(code)
    if (type === 'keyDown' && (control || meta) && isSearch) searchedAt = performance.now()
  })
  // A page hears no keys while it loads, and the word after this one would be posted in the open channel.
  page.on('dom-ready', () => searchedAt > loadsSince && shell.send({ type: 'searching' }))

  page.on('did-navigate-in-page', () => {
    const { navigationHistory: history } = page
    shell.update({ canGoBack: history.canGoBack(), canGoForward: history.canGoForward() })
  })
  page.on('render-process-gone', () => shell.update(NOWHERE))
  onDispose(() => shell.update({ ...NOWHERE, canGoBack: false, canGoForward: false }))
}
