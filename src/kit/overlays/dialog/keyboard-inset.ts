import { holdShared, type SharedHolds } from '#kit/behaviours/shared-hold.ts'

type Metrics = {
  readonly height: number
  readonly offsetTop: number
  readonly scale: number
  /** The height of the page's window, which the keyboard doesn't change. */
  readonly layoutHeight: number
}
type Around = {
  /** These run around every change of the inset but the first. */
  readonly before?: () => void
  readonly after?: () => void
}

/** How far the page is zoomed while no keyboard is up. */
let baseScale = 1
let measured: Metrics | undefined
const listeners = new Set<() => void>()
const viewports: SharedHolds<VisualViewport> = new Map()

/** Tells an element, by attribute and custom properties, how much of the window the on-screen keyboard covers. */
export function watchKeyboardInset(element: HTMLElement, { before, after }: Around = {}): () => void {
  const { visualViewport: viewport } = window
  if (!viewport) return () => {}
  let inset: number | undefined
  const write = (metrics: Metrics) => {
    const next = keyboardInsetOf(metrics)
    const isChange = inset !== undefined && next !== inset
    if (isChange) before?.()
    inset = next
    element.style.setProperty('--keyboard-inset', `${next}px`)
    element.style.setProperty('--visual-viewport-height', `${Math.round(metrics.height)}px`)
    element.toggleAttribute('data-keyboard', next > 0)
    if (isChange) after?.()
  }
  const update = () => write(readMetrics(viewport))
  const release = holdShared(viewports, viewport, followViewport)
  listeners.add(update)
  write(measured && coveredHeight(measured) <= 1 ? measured : readMetrics(viewport))
  return () => {
    listeners.delete(update)
    release()
    element.style.removeProperty('--keyboard-inset')
    element.style.removeProperty('--visual-viewport-height')
    element.removeAttribute('data-keyboard')
  }
}

/** Notes the window as it is before a dialog brings up the keyboard; holds until the task ends. */
export function measureViewport() {
  const { visualViewport: viewport } = window
  if (!viewport) return
  measured = readMetrics(viewport)
  setTimeout(() => {
    measured = undefined
  })
}

function keyboardInsetOf(metrics: Metrics): number {
  const { height, layoutHeight, scale } = metrics
  if (Math.abs(layoutHeight - height) <= 1) baseScale = scale
  // Two fingers that zoom in make the visible part smaller as well.
  return scale > baseScale + 0.01 ? 0 : Math.round(coveredHeight(metrics))
}

const coveredHeight = ({ height, offsetTop, layoutHeight }: Metrics) => Math.max(0, layoutHeight - offsetTop - height)

const readMetrics = ({ height, offsetTop, scale }: VisualViewport): Metrics => ({
  height,
  offsetTop,
  scale,
  layoutHeight: innerHeight,
})

function followViewport(viewport: VisualViewport): () => void {
  const tell = () => listeners.forEach(listener => listener())
  viewport.addEventListener('resize', tell)
  viewport.addEventListener('scroll', tell)
  return () => {
    viewport.removeEventListener('resize', tell)
    viewport.removeEventListener('scroll', tell)
  }
}
