import type { Stop } from '#src/lib/listeners.ts'

/** Tells when less than another view is left below, once for each height of the content. */
export function watchEnd(element: HTMLElement, told: { current: number | undefined }, onEnd: () => void): Stop {
  const check = () => {
    const { scrollHeight: height, scrollTop, clientHeight } = element
    if (height - scrollTop - clientHeight > clientHeight) return
    if (told.current === height) return
    told.current = height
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
