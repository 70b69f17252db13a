import { pastDragThreshold } from '#kit/behaviours/pointer-drag.ts'
import { suppressClick } from '#kit/behaviours/suppress-click.ts'
import { closestComposed, hasModifier } from '#kit/core/input/page.ts'
import { type Point, type Viewport, zoomAbout } from './canvas-geometry.ts'
import type { CanvasDetails, CanvasOwner } from './canvas-viewport.ts'

type Canvas = {
  readonly surface: () => HTMLElement | null | undefined
  readonly get: () => Viewport
  readonly setViewport: (viewport: Viewport, details: CanvasDetails) => boolean
  readonly limitZoom: (zoom: number) => number
}
/** Where the pointers were when the newest came or one left. */
type Base = { readonly center: Point; readonly distance: number; readonly viewport: Viewport }

const ROLES =
  'button checkbox switch radio option menuitem menuitemcheckbox menuitemradio tab treeitem textbox searchbox combobox'
/** Space means something to these. */
const INTERACTIVE = [
  'button,input,select,textarea,summary,a[href],[contenteditable]:not([contenteditable="false"])',
  ...ROLES.split(' ').map(role => `[role="${role}"]`),
].join()

/** Drags the canvas with a pointer, and pinches it with two. */
export function createCanvasGestures({ onDestroy }: CanvasOwner, { surface, get, setViewport, limitZoom }: Canvas) {
  const pointers = new Map<number, Point>()
  let base: Base | undefined
  let start: Point | undefined
  let hasMoved = false
  let isArmed = false
  let listening: AbortController | undefined

  const showPanning = () => surface()?.toggleAttribute('data-panning', hasMoved || isArmed)
  const takeBase = () => {
    base = { ...spanOf([...pointers.values()]), viewport: get() }
  }
  const end = () => {
    listening?.abort()
    listening = undefined
    pointers.clear()
    hasMoved = false
    showPanning()
  }
  onDestroy(end)

  const onMove = (event: PointerEvent) => {
    if (!base || !start || !pointers.has(event.pointerId)) return
    pointers.set(event.pointerId, { x: event.clientX, y: event.clientY })
    hasMoved ||= pointers.size > 1 || pastDragThreshold(event.clientX - start.x, event.clientY - start.y)
    showPanning()
    const { center, distance } = spanOf([...pointers.values()])
    const isPinch = pointers.size > 1 && base.distance > 0
    const corner = surface()?.getBoundingClientRect() ?? new DOMRect()
    const zoom = isPinch ? limitZoom((base.viewport.zoom * distance) / base.distance) : base.viewport.zoom
    const zoomed = zoomAbout(base.viewport, zoom, { x: base.center.x - corner.x, y: base.center.y - corner.y })
    const moved = { x: zoomed.x + center.x - base.center.x, y: zoomed.y + center.y - base.center.y, zoom }
    setViewport(moved, { reason: isPinch ? 'pinch' : 'drag', event })
  }
  const onLift = ({ pointerId }: PointerEvent) => {
    if (!pointers.delete(pointerId)) return
    // The rest go on from where they are, without a jump.
    if (pointers.size > 0) return takeBase()
    const document = surface()?.ownerDocument
    if (hasMoved && document) suppressClick(document, false, pointerId)
    end()
  }
  const pointerdown = (event: PointerEvent) => {
    const element = surface()
    if (!element || (event.pointerType === 'mouse' && event.button > 1)) return
    event.preventDefault()
    try {
      element.setPointerCapture(event.pointerId)
    } catch {
      // The pointer is gone, or the event was made by a script.
    }
    const point = { x: event.clientX, y: event.clientY }
    pointers.set(event.pointerId, point)
    takeBase()
    if (listening) return
    start = point
    listening = new AbortController()
    const { signal } = listening
    element.addEventListener('pointermove', onMove, { signal })
    element.addEventListener('pointerup', onLift, { signal })
    element.addEventListener('pointercancel', onLift, { signal })
  }

  const arm = (next: boolean) => {
    isArmed = next
    showPanning()
  }
  /** Pans with the middle button, and with any while Space is held. */
  const bindPan = (element: HTMLElement): (() => void) => {
    const binding = new AbortController()
    const { signal } = binding
    const document = element.ownerDocument
    const disarm = () => arm(false)
    element.addEventListener(
      'keydown',
      event => {
        if (event.key !== ' ' || event.defaultPrevented || hasModifier(event) || isInteractive(event)) return
        event.preventDefault()
        arm(true)
      },
      { signal },
    )
    document.addEventListener('keyup', event => event.key === ' ' && disarm(), { signal })
    document.defaultView?.addEventListener('blur', disarm, { signal })
    element.addEventListener(
      'pointerdown',
      event => {
        if (event.button !== 1 && !(event.button === 0 && isArmed)) return
        event.stopImmediatePropagation()
        pointerdown(event)
      },
      { capture: true, signal },
    )
    return () => {
      binding.abort()
      disarm()
    }
  }
  return { pointerdown, bindPan }
}

/** The middle of the pointers, and how far the first two are apart. */
function spanOf(points: readonly Point[]): { readonly center: Point; readonly distance: number } {
  const [first, second] = points
  const total = points.reduce((sum, { x, y }) => ({ x: sum.x + x, y: sum.y + y }), { x: 0, y: 0 })
  return {
    center: { x: total.x / points.length, y: total.y / points.length },
    distance: first && second ? Math.hypot(first.x - second.x, first.y - second.y) : 0,
  }
}

function isInteractive(event: Event): boolean {
  const [target] = event.composedPath()
  return target instanceof Node && closestComposed(target, INTERACTIVE) !== null
}
