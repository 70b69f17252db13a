import { queueFlush } from '#kit/core/state/flush-queue.ts'
import type { ScreenRect, Size } from './crop-geometry.ts'

type Picture = { readonly loaded: (natural: Size) => void; readonly failed: () => void }

/** Tells when the image element has its picture, or can't get it. */
export function bindPicture(image: HTMLImageElement, { loaded, failed }: Picture): () => void {
  const listening = new AbortController()
  const { signal } = listening
  const read = () => {
    const { naturalWidth: width, naturalHeight: height } = image
    if (signal.aborted) return
    if (width > 0 && height > 0) loaded({ width, height })
    else failed()
  }
  image.addEventListener('load', read, { signal })
  image.addEventListener('error', failed, { signal })
  if (image.complete && image.currentSrc) queueFlush(read)
  return () => listening.abort()
}

/** Measures the room for the picture, from the viewport's padding edge. */
export function bindViewport(viewport: HTMLElement, measured: (box: ScreenRect) => void): () => void {
  const measure = () => {
    const style = getComputedStyle(viewport)
    const left = parseFloat(style.paddingLeft)
    const top = parseFloat(style.paddingTop)
    measured({
      left,
      top,
      width: Math.max(0, viewport.clientWidth - left - parseFloat(style.paddingRight)),
      height: Math.max(0, viewport.clientHeight - top - parseFloat(style.paddingBottom)),
    })
  }
  const observer = new ResizeObserver(measure)
  measure()
  observer.observe(viewport)
  return () => observer.disconnect()
}
