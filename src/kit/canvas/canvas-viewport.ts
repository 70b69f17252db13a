import { clamp } from '#kit/behaviours/numbers/step-grid.ts'
import { wheelUnit, wheelZoom } from '#kit/behaviours/wheel.ts'
import { announce } from '#kit/collections/announcer.ts'
import type { ChangeReason } from '#kit/core/state/change-source.ts'
import { type Store, valueAt } from '#kit/core/state/store.ts'
import { createCanvasFinding } from './canvas-finding.ts'
import {
  fitRegion,
  isSameViewport,
  type Padding,
  panToReveal,
  type Point,
  type Region,
  type Viewport,
  zoomAbout,
} from './canvas-geometry.ts'
import { createCanvasGestures } from './canvas-gestures.ts'

export type CanvasDetails = { readonly reason: ChangeReason; readonly event?: Event }
export type CanvasViewportOptions = {
  /** The state key of the viewport. */
  readonly key: string
  readonly surface: () => HTMLElement | null | undefined
  readonly minZoom?: () => number | undefined
  readonly maxZoom?: () => number | undefined
  /** Takes a new viewport in place of the store; gives whether it holds. */
  readonly set?: (viewport: Viewport, details: CanvasDetails) => boolean
  /** What screen readers say after a zoom key. */
  readonly message?: (zoom: number) => string
}
export type CanvasOwner = { readonly store: Store; readonly onDestroy: (callback: () => void) => void }

const START: Viewport = { x: 0, y: 0, zoom: 1 }
const IMPERATIVE: CanvasDetails = { reason: 'imperative' }

/** The actions of the zoom keys. */
const ZOOM_KEYS: { readonly [key: string]: ((zoom: number) => number) | undefined } = {
  '+': zoom => zoom * 1.25,
  '=': zoom => zoom * 1.25,
  '-': zoom => zoom * 0.8,
  _: zoom => zoom * 0.8,
  '0': () => 1,
}

/** Pans and zooms a large drawing. The viewport lies in the owner's store. */
export function createCanvasViewport(owner: CanvasOwner, options: CanvasViewportOptions) {
  const { store } = owner
  const { key, surface } = options
  const viewportIn = (state: object) => (valueAt(state, key) as Viewport | undefined) ?? START
  const get = () => viewportIn(store.get())
  const box = () => surface()?.getBoundingClientRect() ?? new DOMRect()
  const limitZoom = (zoom: number) => clamp(zoom, options.minZoom?.() ?? 0.1, options.maxZoom?.() ?? 4)

  const setViewport = (viewport: Viewport, details = IMPERATIVE): boolean => {
    const next = { ...viewport, zoom: limitZoom(viewport.zoom) }
    if (isSameViewport(next, get())) return false
    if (options.set) return options.set(next, details)
    store.set({ [key]: next })
    return true
  }
  const panBy = (dx: number, dy: number, details?: CanvasDetails) => {
    const { x, y, zoom } = get()
    return setViewport({ x: x + dx, y: y + dy, zoom }, details)
  }
  const zoomTo = (zoom: number, anchor?: Point, details?: CanvasDetails) => {
    const { left, top, width, height } = box()
    const at = anchor ? { x: anchor.x - left, y: anchor.y - top } : { x: width / 2, y: height / 2 }
    return setViewport(zoomAbout(get(), limitZoom(zoom), at), details)
  }

  const toCanvas = (clientX: number, clientY: number): Point => {
    const { left, top } = box()
    const { x, y, zoom } = get()
    return { x: (clientX - left - x) / zoom, y: (clientY - top - y) / zoom }
  }
  const regionOf = ({ left, top, right, bottom }: Region): Region => {
    const start = toCanvas(left, top)
    const end = toCanvas(right, bottom)
    return { left: start.x, top: start.y, right: end.x, bottom: end.y }
  }
  const visible = () => regionOf(box())

  const wheel = (event: WheelEvent) => {
    const element = surface()
    if (!element) return
    event.preventDefault()
    const details = { reason: 'wheel', event } as const
    if (event.ctrlKey || event.metaKey) {
      const zoom = get().zoom * wheelZoom(event, element.clientHeight)
      return zoomTo(zoom, { x: event.clientX, y: event.clientY }, details)
    }
    const unit = wheelUnit(event, element.clientHeight)
    return panBy(-event.deltaX * unit, -event.deltaY * unit, details)
  }
  /** Whether the key was one for zooming. */
  const keydown = (event: KeyboardEvent, anchor?: Point): boolean => {
    const zoom = Object.hasOwn(ZOOM_KEYS, event.key) ? ZOOM_KEYS[event.key] : undefined
    if (!zoom || event.altKey || event.ctrlKey || event.metaKey) return false
    event.preventDefault()
    if (!zoomTo(zoom(get().zoom), anchor, { reason: 'zoom-key', event })) return true
    const now = get().zoom
    announce(options.message?.(now) ?? `Zoom ${Math.round(now * 100)}%`)
    return true
  }

  const gestures = createCanvasGestures(owner, { surface, get, setViewport, limitZoom })
  const finding = createCanvasFinding({
    panBy,
    // Another object of the same content has the layer's style made anew.
    redraw: () => store.set({ [key]: { ...get() } }),
  })
  return {
    get,
    toCanvas,
    toScreen: (point: Point): Point => {
      const { left, top } = box()
      const { x, y, zoom } = get()
      return { x: point.x * zoom + x + left, y: point.y * zoom + y + top }
    },
    /** Where an element lies on the canvas. */
    rectOf: (element: Element) => regionOf(element.getBoundingClientRect()),
    /** The part of the canvas that shows. */
    visible,
    setViewport,
    panBy,
    zoomTo,
    zoomBy: (factor: number, anchor?: Point, details?: CanvasDetails) => zoomTo(get().zoom * factor, anchor, details),
    /** Shows the region in the middle, no larger than `maxZoom`. */
    fit: (
      region: Region,
      { padding = 32, maxZoom = 1 }: { readonly padding?: Padding; readonly maxZoom?: number } = {},
      details?: CanvasDetails,
    ) =>
      setViewport(
        fitRegion(region, box(), padding, zoom => limitZoom(Math.min(zoom, maxZoom))),
        details,
      ),
    /** Brings the region into view by the shortest way. */
    reveal: (
      region: Region,
      { padding = 24 }: { readonly padding?: Padding } = {},
      details: CanvasDetails = { reason: 'focus-in' },
    ) => {
      const { x, y } = panToReveal(region, visible(), padding, get().zoom)
      return (x !== 0 || y !== 0) && panBy(x, y, details)
    },
    wheel,
    keydown,
    pointerdown: gestures.pointerdown,
    bindPan: gestures.bindPan,
    bindFindable: finding.bind,
    /** The style of the layer that holds the drawing. */
    style: (state: object): string => {
      const { x, y, zoom } = viewportIn(state)
      const { left, top } = finding.offset()
      return `transform:translate(${x + left}px,${y + top}px) scale(${zoom});transform-origin:0 0;--canvas-zoom:${zoom}`
    },
  }
}
