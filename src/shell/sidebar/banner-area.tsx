import { type ReactNode, useLayoutEffect, useRef } from 'react'

const HEIGHT = '--banner-h'

/** Holds the banners above the screen, and tells the page how high they are: notices stand below them. */
export function BannerArea({ children }: { readonly children: ReactNode }) {
  const area = useRef<HTMLDivElement>(null)
  useLayoutEffect(() => {
    const element = area.current
    if (!element) return undefined
    const { style } = document.documentElement
    const write = () => style.setProperty(HEIGHT, `${element.offsetHeight}px`)
    write()
    const observer = new ResizeObserver(write)
    observer.observe(element)
    return () => {
      observer.disconnect()
      style.removeProperty(HEIGHT)
    }
  }, [])
  return <div ref={area}>{children}</div>
}
