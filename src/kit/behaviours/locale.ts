import { queueFlush } from '#kit/core/state/flush-queue.ts'

/** The tag in its canonical form; nothing when it isn't well formed. POSIX tags lose their encoding or modifier. */
export function canonicalLocale(tag: string): string | undefined {
  try {
    return Intl.getCanonicalLocales(tag.replace(/[.@].*/, '').replaceAll('_', '-'))[0]
  } catch {
    return undefined
  }
}

export const browserLocale = (): string | undefined =>
  typeof navigator === 'undefined' ? undefined : canonicalLocale(navigator.languages[0] ?? navigator.language)

/** The language in which the page shows the element. */
export function elementLocale(element: Element = document.documentElement): string | undefined {
  const lang = element.closest('[lang]')?.getAttribute('lang')
  return (lang && canonicalLocale(lang)) || browserLocale()
}

/** Calls back with the element's locale once it is in the document. */
export function readLocale(element: Element, callback: (locale: string | null) => void) {
  const read = () => callback(elementLocale(element) ?? null)
  if (element.isConnected) read()
  else queueFlush(read)
}

/** The locale in which a component shows numbers and labels. */
export const localeOf = (state: { readonly locale?: string | null; readonly pageLocale?: string | null }): string =>
  state.locale ?? state.pageLocale ?? 'en-US'
