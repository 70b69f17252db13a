import { createCanvasViewport } from '#kit/canvas/canvas-viewport.ts'
import type { Viewport } from '#kit/canvas/canvas-geometry.ts'
import { prepareAnnouncers } from '#kit/collections/announcer.ts'
import { type ComponentContext, kind } from '#kit/core/declaring/declaration.ts'
import { defineComponent } from '#kit/core/declaring/define-component.ts'
import { isRtl } from '#kit/core/input/page.ts'
import { liveAttrs } from '#kit/core/parts/live-attributes.ts'
import type { ImageStepDetails } from './image-step.ts'
import { clampViewport, fitZoom, type Size } from './image-viewer-geometry.ts'

const MAX_ZOOM = 4
/** Rounding is no zooming. */
const ZOOMED = 1.001
const ZOOM_IN = 1.25
const ZOOM_OUT = 0.8
const PAN_PX = 64
const LINES = 1

const options = {
  src: kind<string>('value'),
  /** How many pictures there are to step through. */
  count: kind<number>('value'),
  onStep: kind<(delta: number, details: ImageStepDetails) => void>('callback'),
  /** What screen readers say after a zoom key. */
  message: kind<(zoom: number) => string>('value'),
} as const

type ViewerState = {
  src: string | undefined
  viewport: Viewport
  zoom: number
  /** The zoom that shows the whole picture. */
  fit: number
  natural: Size | null
  /** These name a `src`, so that another one counts as loading until its own picture reports. */
  loaded: string | undefined
  failed: string | undefined
}

const isLoading = ({ src, loaded, failed }: ViewerState) => !src || (loaded !== src && failed !== src)
const isZoomed = ({ zoom, fit }: Pick<ViewerState, 'zoom' | 'fit'>) => zoom > fit * ZOOMED

function createViewerApi(context: ComponentContext<typeof options, ViewerState>) {
  const { store } = context
  const frame = (): Size | undefined => {
    const surface = context.element('frame')
    return surface && { width: surface.clientWidth, height: surface.clientHeight }
  }
  // The context's functions don't work on their own.
  const owner = { store, onDestroy: (callback: () => void) => context.onDestroy(callback) }
  const viewport = createCanvasViewport(owner, {
    key: 'viewport',
    surface: () => context.element('frame'),
    minZoom: () => store.get().fit,
    maxZoom: () => MAX_ZOOM,
    message: zoom => context.options().message?.(zoom) ?? `Zoom ${Math.round(zoom * 100)}%`,
    set: next => apply(next),
  })
  const apply = (next: Viewport, fitted = store.get().fit): boolean => {
    const room = frame()
    const { natural, zoom, viewport: current } = store.get()
    if (!room || !natural) return false
    const clamped = clampViewport(next, room, natural)
    const isNew = clamped.x !== current.x || clamped.y !== current.y || clamped.zoom !== current.zoom
    store.set({
      viewport: clamped,
      fit: fitted,
      ...(clamped.zoom !== zoom && { zoom: clamped.zoom }),
    })
    return isNew
  }
  const fit = () => {
    const room = frame()
    const { natural } = store.get()
    if (!room?.width || !room.height || !natural) return
    const zoom = fitZoom(room, natural)
    apply({ x: 0, y: 0, zoom }, zoom)
  }
  const count = () => context.options().count ?? 1
  const step = (delta: number, reason: ImageStepDetails['reason'] = 'imperative') =>
    context.options().onStep?.(delta, { reason })

  return {
    viewport,
    fit,
    zoomed: isZoomed,
    loaded: ({ naturalWidth: width, naturalHeight: height }: HTMLImageElement) => {
      if (!width) return
      store.set({ natural: { width, height }, loaded: store.get().src, failed: undefined })
      fit()
    },
    failed: () => store.set({ failed: store.get().src }),
    /** Goes between the whole picture and a closer look at a point. */
    toggle: (x: number, y: number) => {
      const state = store.get()
      if (isZoomed(state)) fit()
      else viewport.zoomTo(state.fit >= 1 ? 2 : 1, { x, y })
    },
    zoomIn: () => viewport.zoomBy(ZOOM_IN),
    zoomOut: () => viewport.zoomBy(ZOOM_OUT),
    count,
    step,
    internal: {
      resize: () => {
        const state = store.get()
        if (isZoomed(state)) apply(state.viewport)
        else fit()
      },
      wheel: (event: WheelEvent) => {
        event.preventDefault()
        // A touchpad reports a pinch as a wheel with Control held.
        const speed = event.deltaMode === LINES ? 0.05 : event.ctrlKey ? 0.01 : 0.002
        const factor = Math.exp(-event.deltaY * speed)
        viewport.zoomBy(factor, { x: event.clientX, y: event.clientY }, { reason: 'wheel', event })
      },
      frameKey: (event: KeyboardEvent) => {
        if (viewport.keydown(event) || !isZoomed(store.get())) return
        const x = { ArrowLeft: PAN_PX, ArrowRight: -PAN_PX }[event.key]
        const y = { ArrowUp: PAN_PX, ArrowDown: -PAN_PX }[event.key]
        if (x === undefined && y === undefined) return
        event.preventDefault()
        viewport.panBy(x ?? 0, y ?? 0, { reason: 'move-key', event })
      },
      rootKey: (event: KeyboardEvent, root: HTMLElement) => {
        const forward = { ArrowRight: 1, ArrowLeft: -1 }[event.key]
        if (forward === undefined || count() < 2) return
        event.preventDefault()
        step(isRtl(root) ? -forward : forward, 'arrow-key')
      },
    },
  }
}

/** Shows one picture, which can be zoomed and moved. */
export const imageViewer = defineComponent({
  name: 'image-viewer',
  options,
  state: ({ src }): ViewerState => ({
    src,
    viewport: { x: 0, y: 0, zoom: 1 },
    zoom: 1,
    fit: 1,
    natural: null,
    loaded: undefined,
    failed: undefined,
  }),
  sync: ({ src }) => ({ src }),
  live: ['viewport'],
  api: context => createViewerApi(context),
  slots: define => ({
    root: define({
      state: state => ({
        zoom: state.zoom,
        fit: state.fit,
        loading: isLoading(state),
        failed: Boolean(state.src) && state.failed === state.src,
      }),
      on: { keydown: (event, { el, api }) => el && api.internal.rootKey(event, el) },
      bind: element => prepareAnnouncers(element.ownerDocument),
    }),
    frame: define({
      focus: 'tab-stop',
      keys: ['+', '=', '-', '_', '0', 'ArrowUp', 'ArrowDown', 'ArrowLeft', 'ArrowRight'],
      attrs: state => ({
        tabindex: '0',
        'aria-busy': state.loaded === state.src ? null : 'true',
        'data-zoomed': isZoomed(state) ? '' : null,
      }),
      on: {
        keydown: (event, { el, api }) => {
          if (event.target === el) api.internal.frameKey(event)
        },
        pointerdown: (event, { el, api }) => {
          // The gesture keeps the browser from focusing it.
          el?.focus({ preventScroll: true })
          api.viewport.pointerdown(event)
        },
        wheel: (event, { api }) => api.internal.wheel(event),
        dblclick: (event, { api }) => api.toggle(event.clientX, event.clientY),
      },
      bind: (element, { api }) => {
        const observer = new ResizeObserver(api.internal.resize)
        observer.observe(element)
        return () => observer.disconnect()
      },
    }),
    world: define({
      attrs: ({ loaded, src }) => ({ 'data-unloaded': loaded === src ? null : '' }),
      live: liveAttrs((state: ViewerState, { api }) => ({ style: api.viewport.style(state) })),
    }),
    image: define({
      attrs: () => ({ draggable: 'false' }),
      bind: (element, { api }) => {
        if (!(element instanceof HTMLImageElement)) return undefined
        const load = () => api.loaded(element)
        if (element.complete && element.src) {
          if (element.naturalWidth) load()
          else api.failed()
        }
        element.addEventListener('load', load)
        element.addEventListener('error', api.failed)
        return () => {
          element.removeEventListener('load', load)
          element.removeEventListener('error', api.failed)
        }
      },
    }),
    'zoom-out': define({
      attrs: state => ({ type: 'button', 'aria-disabled': isZoomed(state) ? null : 'true' }),
      press: ({ api }) => void api.zoomOut(),
    }),
    'zoom-in': define({
      attrs: ({ zoom }) => ({ type: 'button', 'aria-disabled': zoom >= MAX_ZOOM ? 'true' : null }),
      press: ({ api }) => void api.zoomIn(),
    }),
    previous: define({ attrs: () => ({ type: 'button' }), press: ({ api }) => api.step(-1, 'step-press') }),
    next: define({ attrs: () => ({ type: 'button' }), press: ({ api }) => api.step(1, 'step-press') }),
  }),
  agent: { actions: ['zoomIn', 'zoomOut', 'fit', 'step'] },
})
