import { useEffect, useState } from 'react'

/** Whether an element is on the screen; yes until the browser says otherwise. */
export function useInView(element: Element | null): boolean {
  const [isInView, setInView] = useState(true)
  useEffect(() => {
    if (!element || typeof IntersectionObserver !== 'function') return undefined
    const observer = new IntersectionObserver(entries => setInView(entries.at(-1)?.isIntersecting ?? true))
    observer.observe(element)
    return () => observer.disconnect()
  }, [element])
  return isInView
}
