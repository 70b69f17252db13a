import { createDragTracker } from '#kit/behaviours/drag-tracker.ts'
import { deriveFromOptions } from '#kit/core/declaring/derive.ts'
import type { ChangeCause } from '#kit/core/state/change-source.ts'
import { queueFlush } from '#kit/core/state/flush-queue.ts'
import type { ResizeHandle } from '#kit/editing/resize-box.ts'
import { createCropEdits, type CropperContext } from './crop-edits.ts'
import {
  constrainCrop,
  type CropRect,
  fitCropToAspect,
  flipCrop,
  initialCrop,
  normalizeCrop,
  resizeCrop,
  rotateCrop,
  sameCrop,
  type ScreenRect,
  type Size,
  zoomCrop,
} from './crop-geometry.ts'
import { editByKey } from './cropper-keys.ts'
import { constraintsOf, isEditable, layoutOf, zoomOf } from './cropper-state.ts'
import { createFrameGesture } from './frame-gesture.ts'
import { createWheelZoom } from './wheel-zoom.ts'
import { bindZoomInput } from './zoom-input.ts'

export type ImageCropperApi = ReturnType<typeof createImageCropperApi>

const DRAG_THRESHOLD_PX = 3

export function createImageCropperApi(context: CropperContext) {
  const { store } = context
  const edits = createCropEdits(context)
  const tracker = createDragTracker(callback => context.onDestroy(callback))
  const frame = createFrameGesture(store, edits)
  const wheel = createWheelZoom(store, edits)
  context.onDestroy(() => {
    frame.end()
    wheel.finish()
  })
  followCropOption(context)
  followPicture(context)

  const fit = () => void edits.once(fitCropToAspect, { reason: 'aspect-ratio-change' })
  let { aspectRatio } = store.get()
  let wasEditable = false
  store.subscribe(() => {
    const state = store.get()
    if (state.aspectRatio !== aspectRatio) {
      aspectRatio = state.aspectRatio
      if (aspectRatio) queueFlush(fit)
    }
    if (isEditable(state) === wasEditable) return
    wasEditable = !wasEditable
    if (wasEditable) return
    tracker.cancel()
    frame.end()
  })

  /** The picture is there: it gets a crop unless it has one. */
  const loaded = (natural: Size) => {
    store.set({ natural, status: 'loaded' })
    const { crop, src, cropFor, mode } = store.get()
    const given = context.options()
    if (given.crop || (crop && cropFor === src)) return
    store.set({ cropFor: src })
    if (given.defaultCrop && !crop) {
      store.set({ crop: normalizeCrop(given.defaultCrop) })
      return
    }
    const request = { reason: 'image-load' } as const
    edits.begin(null)
    edits.write(initialCrop(natural, constraintsOf(store.get()), mode), request)
    edits.end(request)
  }

  /** Drags the selection, or one of its handles, over the picture. */
  const dragSelection = (down: PointerEvent, element: HTMLElement, handle: ResizeHandle) => {
    const state = store.get()
    const scale = layoutOf(state)?.scale
    if (state.mode !== 'box' || !scale || !isEditable(state) || !tracker.accepts(down)) return
    const { crop, natural } = state
    tracker.start(element, down, {
      threshold: DRAG_THRESHOLD_PX,
      cancelOnEscape: true,
      onStart: () => {
        edits.begin(crop)
        store.set({ dragging: handle })
      },
      onMove: ({ x, y, event }) => {
        const [dx, dy] = [(x - down.clientX) / scale, (y - down.clientY) / scale]
        const limits = constraintsOf(store.get())
        const next = resizeCrop(crop, natural, handle, dx, dy, limits, event.shiftKey)
        edits.write(next, { reason: 'drag', event })
      },
      onEnd: (event, cancelled) => {
        const request = { reason: 'drag', event } as const
        if (!store.get().dragging) return
        store.set({ dragging: null })
        if (cancelled && isEditable(store.get())) edits.write(crop, request)
        edits.end(request)
      },
    })
  }

  return {
    getCrop: () => store.get().crop,
    /** Takes the crop that comes closest; false when nothing changes. */
    setCrop: (crop: unknown, { reason = 'imperative', event }: ChangeCause = {}): boolean => {
      if (!isCrop(crop)) throw new TypeError('A crop has a number for each of x, y, width and height.')
      const request = { reason, event }
      return edits.once((_, natural, limits) => constrainCrop(normalizeCrop(crop), natural, limits), request)
    },
    /** Turns the picture clockwise by quarter turns. */
    rotate: (turns = 1, { reason = 'imperative', event }: ChangeCause = {}): boolean =>
      edits.once((crop, natural, limits) => rotateCrop(crop, natural, turns, limits), { reason, event }),
    flip: (direction: FlipDirection = 'horizontal', { reason = 'imperative', event }: ChangeCause = {}): boolean =>
      edits.once((crop, natural) => flipCrop(crop, natural, direction), { reason, event }),
    getZoom: () => zoomOf(store.get()),
    setZoom: (zoom: number, { reason = 'imperative', event }: ChangeCause = {}): boolean =>
      Number.isFinite(zoom) &&
      edits.once((crop, natural, limits) => zoomCrop(crop, natural, zoom, limits), { reason, event }),
    /** Focuses the selection. */
    focus: () => context.element('selection')?.focus(),
    internal: {
      loaded,
      failed: () => store.set({ status: 'error', natural: null }),
      measure: (box: ScreenRect) => {
        const { box: known } = store.get()
        if (!known || !isSameRect(known, box)) store.set({ box })
      },
      dragSelection,
      pressViewport: (event: PointerEvent, viewport: HTMLElement) => {
        wheel.finish()
        frame.press(event, viewport)
      },
      wheel: wheel.wheel,
      keydown: (event: KeyboardEvent, handle: ResizeHandle) => {
        const state = store.get()
        if (isEditable(state)) editByKey(edits, event, handle, layoutOf(state)?.scale ?? 1)
      },
      bindZoom: (input: HTMLInputElement) => bindZoomInput(input, store, edits),
    },
  }
}
export type FlipDirection = 'horizontal' | 'vertical'

/** Shows the page's crop, as the same object while it says the same. */
function followCropOption(context: CropperContext) {
  deriveFromOptions(context, ['crop'], (_, { crop: current }, { crop: given }) => {
    if (!given) return undefined
    const crop = normalizeCrop(given)
    return { crop: current && sameCrop(current, crop) ? current : crop }
  })
}

/** Another address makes it another picture. */
function followPicture(context: CropperContext) {
  const unloaded = { status: 'loading', natural: null } as const
  deriveFromOptions(context, ['status', 'natural'], (derived, { src }) => (derived.src === src ? undefined : unloaded))
}

function isCrop(value: unknown): value is CropRect {
  if (typeof value !== 'object' || value === null) return false
  const { x, y, width, height }: Partial<Record<keyof CropRect, unknown>> = value
  return [x, y, width, height].every(number => Number.isFinite(number))
}

const isSameRect = (a: ScreenRect, b: ScreenRect) =>
  a.left === b.left && a.top === b.top && a.width === b.width && a.height === b.height
