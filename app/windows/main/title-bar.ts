import { nativeTheme, type BrowserWindow } from 'electron'
import { tokenHex } from '#frontend/shared/marrowind-tokens.ts'

export const TITLE_BAR_HEIGHT = 40

/** Colours the window's buttons, which the system draws over the page. Gives the function that stops following the theme. */
export function colourTitleBar(window: BrowserWindow): () => void {
  if (process.platform === 'darwin') return () => {}
  const paint = () => window.setTitleBarOverlay(titleBarColours())
  window.setBackgroundColor(titleBarColours().color)
  paint()
  nativeTheme.on('updated', paint)
  return () => nativeTheme.off('updated', paint)
}

function titleBarColours() {
  const theme = nativeTheme.shouldUseDarkColors ? 'dark' : 'light'
  return {
    color: tokenHex('--mw-semantic-color-background-content', theme),
    symbolColor: tokenHex('--mw-semantic-color-text-default', theme),
    height: TITLE_BAR_HEIGHT,
  }
}
