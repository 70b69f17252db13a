type Metrics = {
  readonly height: number
  readonly offsetTop: number
  readonly scale: number
  /** The height of the window, which the keyboard doesn't change. */
  readonly layoutHeight: number
}
type Around = {
  /** These run around every change of the inset but the first. */
  readonly before?: () => void
  readonly after?: () => void
}

/** The window's visible part, kept current from the first dialog on: a look at it would make the browser lay out. */
let visible: Metrics | undefined
/** How far the page is zoomed while no keyboard is up. */
let baseScale = 1
const watchers = new Set<() => void>()

/** Tells an element, by attribute and custom properties, how much of the window the on-screen keyboard covers. */
export function watchKeyboardInset(element: HTMLElement, { before, after }: Around = {}): () => void {
  const { visualViewport: viewport } = window
  if (!viewport) return () => {}
  let inset: number | undefined
  const write = () => {
    const metrics = (visible ??= followViewport(viewport))
    const next = keyboardInsetOf(metrics)
    const isChange = inset !== undefined && next !== inset
    if (isChange) before?.()
    inset = next
    element.style.setProperty('--keyboard-inset', `${next}px`)
    element.style.setProperty('--visual-viewport-height', `${Math.round(metrics.height)}px`)
    if (isChange || next > 0) element.toggleAttribute('data-keyboard', next > 0)
    if (isChange) after?.()
  }
  write()
  watchers.add(write)
  return () => {
    watchers.delete(write)
    if (!element.isConnected) return
    element.style.removeProperty('--keyboard-inset')
    element.style.removeProperty('--visual-viewport-height')
    element.removeAttribute('data-keyboard')
  }
}

function keyboardInsetOf({ height, offsetTop, scale, layoutHeight }: Metrics): number {
  if (Math.abs(layoutHeight - height) <= 1) baseScale = scale
  // Two fingers that zoom in make the visible part smaller as well.
  const isZoomed = scale > baseScale + 0.01
  return isZoomed ? 0 : Math.round(Math.max(0, layoutHeight - offsetTop - height))
}

function followViewport(viewport: VisualViewport): Metrics {
  const read = () => {
    const { height, offsetTop, scale } = viewport
    return { height, offsetTop, scale, layoutHeight: innerHeight }
  }
  const update = () => {
    visible = read()
    watchers.forEach(write => write())
  }
  viewport.addEventListener('resize', update)
  viewport.addEventListener('scroll', update)
  return read()
}
