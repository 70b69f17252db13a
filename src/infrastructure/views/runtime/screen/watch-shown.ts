import type { Stop } from '#src/lib/listeners.ts'

/** Tells whether a person can see the element: first as it is, then on every change. */
export function watchShown(element: Element, listener: (isShown: boolean) => void): Stop {
  let isInView = element.checkVisibility()
  const tell = () => listener(isInView && document.visibilityState === 'visible')
  const observer = new IntersectionObserver(entries => {
    isInView = entries.at(-1)?.isIntersecting ?? isInView
    tell()
  })
  observer.observe(element)
  document.addEventListener('visibilitychange', tell)
  tell()
  return () => {
    observer.disconnect()
    document.removeEventListener('visibilitychange', tell)
  }
}
