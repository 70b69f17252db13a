const WEB = new Set(['http:', 'https:'])

/**
 * An address that somebody else wrote, if it may become a link: only the web's. Anything else is shown as plain text,
 * since `javascript:` and its kin would act in the page.
 */
export const webLink = (address: string | undefined): string | undefined =>
  address !== undefined && WEB.has(schemeOf(address)) ? address : undefined

/** The same where links into the application are welcome too. Opened as a window, they lead there in this one. */
export const webOrAppLink = (address: string | undefined): string | undefined =>
  address !== undefined && schemeOf(address) === 'quorvex:' ? address : webLink(address)

/** Opens an address that somebody else wrote in the browser. False when it isn't one of the web. */
export function openWebLink(address: string | undefined): boolean {
  const link = webLink(address)
  if (link !== undefined) window.open(link, '_blank', 'noopener,noreferrer')
  return link !== undefined
}

/** As a browser reads it, which forgives blanks and line breaks. */
const schemeOf = (address: string) => URL.parse(address)?.protocol ?? ''
