import { type ReactNode, useLayoutEffect, useRef } from 'react'
import { useWindowChrome } from '../frame/window-chrome.ts'

const HEIGHT = '--banner-h'

/** Holds the banners above the screen, and tells the page how high they are: notices stand below them. */
export function BannerArea({ children }: { readonly children: ReactNode }) {
  const area = useRef<HTMLDivElement>(null)
  const { separateTitleBar } = useWindowChrome()
  useLayoutEffect(() => {
    const element = area.current
    if (!element) return undefined
    const { style } = document.documentElement
    // Where nothing stands, nothing is written: the whole page would be styled again.
    const write = ([entry]: readonly ResizeObserverEntry[]) => {
      const height = entry?.contentRect.height ?? 0
      if (height > 0 || style.getPropertyValue(HEIGHT)) style.setProperty(HEIGHT, `${height}px`)
    }
    const observer = new ResizeObserver(write)
    observer.observe(element)
    return () => {
      observer.disconnect()
      style.removeProperty(HEIGHT)
    }
  }, [])
  return (
    <div ref={area} data-window-drag={separateTitleBar ? undefined : ''}>
      {children}
    </div>
  )
}
