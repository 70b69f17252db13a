import type { ReactFlowInstance } from '@xyflow/react'

export const MIN_ZOOM = 0.15
export const MAX_ZOOM = 2
/** Pixels between the graph and the edges of the canvas, or the controls that lie there. */
const MARGIN = 24
/** Around what is brought into view. */
const AROUND = 20
/** The share of the canvas that stays free on each side of a graph that has just been made. */
export const WIDE_MARGIN = 1 / 12
/** A canvas that shrinks by less keeps what it shows. */
const SHRUNK = 32
const CLOSE_TO_EDGE = 8
const SETTLED_AFTER_MS = 120

type Size = { readonly width: number; readonly height: number }
type Flow = Pick<ReactFlowInstance, 'getNodes' | 'getNode' | 'getNodesBounds' | 'getViewport' | 'setViewport'>

export type CanvasViewport = ReturnType<typeof createCanvasViewport>

/** Moves the view for the page. Whatever waits to be done is given up as soon as the person takes over. */
export function createCanvasViewport(element: HTMLElement, flow: Flow) {
  let frame = 0
  let timer: ReturnType<typeof setTimeout> | undefined
  let requested: readonly string[] | undefined
  /** Since things last settled. */
  let largest: Size | undefined

  const sizeNow = (): Size => ({ width: element.clientWidth, height: element.clientHeight })

  function cancel() {
    requested = undefined
    cancelAnimationFrame(frame)
    clearTimeout(timer)
  }

  const afterFrames = (count: number, work: () => void) => {
    frame = requestAnimationFrame(() => (count > 1 ? afterFrames(count - 1, work) : work()))
  }

  const centreOn = (x: number, y: number, zoom: number, { width, height }: Size) =>
    void flow.setViewport({ x: width / 2 - x * zoom, y: height / 2 - y * zoom, zoom })

  function fit(share = 0, maxZoom = 1) {
    cancel()
    afterFrames(2, () => {
      const size = sizeNow()
      const nodes = flow.getNodes()
      if (nodes.length === 0 || !size.width || !size.height) return
      const { x, y, width, height } = flow.getNodesBounds(nodes)
      const side = Math.max(MARGIN, size.width * share)
      const top = Math.max(MARGIN + heightOf('.infra-connections-status'), size.height * share)
      const bottom = Math.max(MARGIN + heightOf('.infra-zoom'), size.height * share)
      const fitting = Math.min((size.width - 2 * side) / width, (size.height - top - bottom) / height)
      const zoom = Math.max(MIN_ZOOM, Math.min(maxZoom, 1, fitting))
      const room = { width: size.width, height: size.height + top - bottom }
      centreOn(x + width / 2, y + height / 2, zoom, room)
    })
  }

  const heightOf = (control: string) => element.parentElement?.querySelector<HTMLElement>(control)?.offsetHeight ?? 0

  function center(x: number, y: number) {
    cancel()
    afterFrames(1, () => {
      // An inspector that opens with it has taken its room by now.
      largest = sizeNow()
      centreOn(x, y, 1, largest)
    })
  }

  /** Brings a resource, or both ends of a connection, into what the inspector leaves free. */
  function request(...ids: readonly string[]) {
    cancel()
    requested = ids
    afterFrames(2, () => {
      const nodes = ids.flatMap(id => flow.getNode(id) ?? [])
      const isGone = requested !== ids || nodes.length < ids.length || element.closest('[inert]')
      requested = undefined
      if (isGone) return
      const { height } = sizeNow()
      const width = visibleWidth(element)
      largest = sizeNow()
      if (width <= 0 || (ids.length > 1 && !isCloseToEdge({ width, height }, nodes))) return
      const bounds = flow.getNodesBounds(nodes)
      const fitting = Math.min(width / (bounds.width + 2 * AROUND), height / (bounds.height + 2 * AROUND))
      const zoom = Math.max(MIN_ZOOM, Math.min(1, fitting))
      centreOn(bounds.x + bounds.width / 2, bounds.y + bounds.height / 2, zoom, { width, height })
    })
  }

  /** Brings what the keys have reached into view, once the surface has undone the browser's own scrolling there. */
  function reveal(reached: Element) {
    if (element.contains(reached) && reached.matches(':focus-visible'))
      requestAnimationFrame(() => moveIntoView(reached))
  }

  function moveIntoView(reached: Element) {
    const canvas = element.getBoundingClientRect()
    const { left, right, top, bottom } = reached.getBoundingClientRect()
    const across = shiftInto(left, right, canvas.left, canvas.left + visibleWidth(element))
    const down = shiftInto(top, bottom, canvas.top, canvas.bottom)
    if ((across === 0 && down === 0) || reached !== document.activeElement) return
    cancel()
    const { x, y, zoom } = flow.getViewport()
    void flow.setViewport({ x: x + across, y: y + down, zoom })
  }

  function settle() {
    const before = largest
    const size = sizeNow()
    largest = size
    const hasShrunk = before && (before.width - size.width >= SHRUNK || before.height - size.height >= SHRUNK)
    if (hasShrunk && isCloseToEdge(size)) fit(0, flow.getViewport().zoom)
  }

  function isCloseToEdge({ width, height }: Size, nodes = flow.getNodes()): boolean {
    const bounds = flow.getNodesBounds(nodes)
    const { x, y, zoom } = flow.getViewport()
    const left = bounds.x * zoom + x
    const top = bounds.y * zoom + y
    return (
      left < CLOSE_TO_EDGE ||
      top < CLOSE_TO_EDGE ||
      left + bounds.width * zoom > width - CLOSE_TO_EDGE ||
      top + bounds.height * zoom > height - CLOSE_TO_EDGE
    )
  }

  function resized() {
    const size = sizeNow()
    if (!size.width || !size.height) return cancel()
    if (!largest) {
      largest = size
      return fit()
    }
    largest = { width: Math.max(largest.width, size.width), height: Math.max(largest.height, size.height) }
    if (requested !== undefined) return
    clearTimeout(timer)
    timer = setTimeout(settle, SETTLED_AFTER_MS)
  }

  const observer = new ResizeObserver(resized)
  observer.observe(element)

  return {
    fit,
    center,
    request,
    reveal,
    cancel,
    /** The canvas has another place on the page: its next size counts as the first. */
    startOver() {
      largest = undefined
      observer.unobserve(element)
      observer.observe(element)
    },
    stop() {
      cancel()
      observer.disconnect()
    },
  }
}

/** How far something must move to lie between two edges, with some room. */
function shiftInto(start: number, end: number, from: number, to: number): number {
  if (start < from) return from + MARGIN - start
  return end > to ? to - MARGIN - end : 0
}

/** The part of the canvas that no inspector covers. */
function visibleWidth(element: HTMLElement): number {
  const canvas = element.getBoundingClientRect()
  const inspector = element.closest('.infra-stage')?.querySelector('.infra-inspector')?.getBoundingClientRect()
  const isCovered = inspector && inspector.left < canvas.right && inspector.right > canvas.left
  return isCovered ? Math.max(0, inspector.left - canvas.left) : canvas.width
}
