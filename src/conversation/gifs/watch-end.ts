import type { Stop } from '#src/lib/listeners.ts'

type Watcher = {
  /** Changes when something else is searched for. */
  readonly search: () => unknown
  readonly onEnd: () => void
}

/** Tells when less than another view is left below, once for each height of the content. */
export function watchEnd(element: HTMLElement, { search, onEnd }: Watcher): Stop {
  let told: { readonly height: number; readonly search: unknown } | undefined
  const check = () => {
    const { scrollHeight: height, scrollTop, clientHeight } = element
    if (height - scrollTop - clientHeight > clientHeight) return
    if (told?.height === height && told.search === search()) return
    told = { height, search: search() }
    onEnd()
  }
  const content = new MutationObserver(check)
  content.observe(element, { childList: true, subtree: true })
  element.addEventListener('scroll', check)
  check()
  return () => {
    content.disconnect()
    element.removeEventListener('scroll', check)
  }
}
