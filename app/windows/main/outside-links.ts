import { shell, type WebContents } from 'electron'
import { isAppUrl } from '../../runtime/page-origin.ts'

/** Websites, and the system's own settings. */
const OUTSIDE = /^(https?:|x-apple\.systempreferences:|ms-settings:privacy-)/
const WEBSITE = /^https?:/
const LETTER = /^mailto:/
/** What a link may fill in. Some mail programs would attach the files that it names. */
const LETTER_FIELD = /^(subject|body|cc)=/i

/** Keeps the page on the application's own addresses; websites and letters open in the system's own programs. */
export function keepPageInside(contents: WebContents, openLink: (text: string) => void): void {
  contents.setWindowOpenHandler(({ url }) => {
    if (OUTSIDE.test(url)) openOutside(url)
    else if (LETTER.test(url)) openLetter(url)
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

function openLetter(url: string): void {
  const letter = new URL(url)
  const fields = letter.search.slice(1).split('&')
  letter.search = fields.filter(field => LETTER_FIELD.test(field)).join('&')
  // On Windows a quote would end the address, and what follows it would be the mail program's options.
  openOutside(letter.href.replaceAll('"', '%22'))
}

/** Where the system has nothing that opens it, or ends just now, that is no fault of ours. */
function openOutside(url: string): void {
  shell.openExternal(url).catch((error: unknown) => console.warn(`[harborloom] Couldn't open ${url}`, error))
}
