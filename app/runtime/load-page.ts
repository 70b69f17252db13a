import type { BrowserWindow } from 'electron'
import { PAGE_ORIGIN } from './page-origin.ts'
import type { WindowName } from './windows.ts'

export const pageUrl = (name: WindowName, query?: Readonly<Record<string, string>>): string =>
  `${PAGE_ORIGIN}/${name}/index.html${query ? `?${new URLSearchParams(query)}` : ''}`

/** Ends when the page is there, or when nobody waits for it: its window may be closed meanwhile. */
export async function loadPage(window: BrowserWindow, url: string): Promise<void> {
  const { webContents: page } = window
  try {
    await window.loadURL(url)
  } catch (error) {
    if (page.isDestroyed()) return // a moment before its window
    // A page that goes on to a route of its own while it loads counts as an aborted load.
    const isThere = withoutRoute(page.getURL()) === withoutRoute(url)
    if (!isAborted(error) || !isThere) throw error
  }
}

const withoutRoute = (url: string) => url.replace(/#.*/s, '')
const isAborted = (error: unknown) => error instanceof Error && 'code' in error && error.code === 'ERR_ABORTED'
