import { shell, type WebContents } from 'electron'
import { isAppUrl } from '../../runtime/page-origin.ts'

/** Websites, and the system's own settings. */
const OUTSIDE = /^(https?:|x-apple\.systempreferences:|ms-settings:privacy-)/
const WEBSITE = /^https?:/

/** Keeps the page on the application's own addresses; websites open in the browser. */
export function keepPageInside(contents: WebContents, openLink: (text: string) => void): void {
  contents.setWindowOpenHandler(({ url }) => {
    if (OUTSIDE.test(url)) openOutside(url)
    else openLink(url)
    return { action: 'deny' }
  })
  contents.on('will-navigate', event => {
    const { url } = event
    if (isAppUrl(url)) return
    event.preventDefault()
    if (WEBSITE.test(url)) openOutside(url)
  })
}

/** Where the system has nothing that opens it, or ends just now, that is no fault of ours. */
function openOutside(url: string): void {
  shell.openExternal(url).catch((error: unknown) => console.warn(`[harborloom] Couldn't open ${url}`, error))
}
