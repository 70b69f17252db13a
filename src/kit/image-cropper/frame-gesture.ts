import type { Store } from '#kit/core/state/store.ts'
import type { CropEdits } from './crop-edits.ts'
import { type CropRect, cropZoom, resizeCrop, type ScreenRect, zoomCrop } from './crop-geometry.ts'
import { constraintsOf, type CropperState, isEditable, layoutOf } from './cropper-state.ts'

type Point = { readonly x: number; readonly y: number }

/** What the moves since the last finger came or went are measured from. */
type Baseline = {
  readonly crop: CropRect
  readonly centre: Point
  /** Between the first two fingers. */
  readonly distance: number
  readonly scale: number
  /** In the window. */
  readonly selection: ScreenRect
}
type Gesture = {
  readonly viewport: HTMLElement
  /** The crop at the press. */
  readonly origin: CropRect
  readonly fingers: Map<number, Point>
  readonly listening: AbortController
  baseline: Baseline | undefined
  reason: 'drag' | 'pinch'
}

/** Moves and zooms the picture behind the selection, with the mouse, one finger or several. */
export function createFrameGesture(store: Store<CropperState>, edits: CropEdits) {
  let gesture: Gesture | undefined

  const end = (event?: Event) => {
    if (!gesture) return
    const { listening, reason } = gesture
    gesture = undefined
    listening.abort()
    store.set({ dragging: null })
    edits.end({ reason, event })
  }
  const cancel = ({ origin, reason }: Gesture, event: Event) => {
    if (isEditable(store.get())) edits.write(origin, { reason, event })
    end(event)
  }
  const start = (viewport: HTMLElement, origin: CropRect): Gesture => {
    const listening = new AbortController()
    const { signal } = listening
    const fingers = new Map<number, Point>()
    const started: Gesture = { viewport, origin, fingers, listening, baseline: undefined, reason: 'drag' }
    const onPointerMove = (event: PointerEvent) => {
      if (!fingers.has(event.pointerId)) return
      fingers.set(event.pointerId, pointOf(event))
      const moved = movedCrop(started, store.get())
      if (!moved) return
      started.reason = moved.reason
      edits.write(moved.crop, { reason: moved.reason, event })
    }
    const onPointerUp = (event: PointerEvent) => {
      if (!fingers.delete(event.pointerId)) return
      if (fingers.size > 0) started.baseline = takeBaseline(started, store.get())
      else end(event)
    }
    const onKeyDown = (event: KeyboardEvent) => {
      if (event.key !== 'Escape') return
      // The same key would close a dialog around the cropper.
      event.preventDefault()
      event.stopPropagation()
      cancel(started, event)
    }
    viewport.addEventListener('pointermove', onPointerMove, { signal })
    viewport.addEventListener('pointerup', onPointerUp, { signal })
    viewport.addEventListener('pointercancel', event => fingers.has(event.pointerId) && cancel(started, event), {
      signal,
    })
    viewport.ownerDocument.addEventListener('keydown', onKeyDown, { capture: true, signal })
    edits.begin()
    store.set({ dragging: 'pan' })
    return started
  }

  return {
    end,
    press: (event: PointerEvent, viewport: HTMLElement) => {
      const state = store.get()
      const isOtherButton = event.pointerType === 'mouse' && event.button !== 0
      if (state.mode !== 'frame' || isOtherButton || !isEditable(state)) return
      event.preventDefault()
      viewport.setPointerCapture(event.pointerId)
      gesture ??= start(viewport, state.crop)
      gesture.fingers.set(event.pointerId, pointOf(event))
      gesture.baseline = takeBaseline(gesture, state)
    },
  }
}

function takeBaseline({ viewport, fingers }: Gesture, state: CropperState): Baseline | undefined {
  const layout = layoutOf(state)
  if (!layout || !state.crop) return undefined
  const { left, top } = viewport.getBoundingClientRect()
  const { scale, selection } = layout
  return {
    crop: state.crop,
    centre: centreOf(fingers),
    distance: distanceOf(fingers),
    scale,
    selection: {
      ...selection,
      left: selection.left + left + viewport.clientLeft,
      top: selection.top + top + viewport.clientTop,
    },
  }
}

/** Where the fingers have brought the picture since the baseline. */
function movedCrop({ baseline, fingers }: Gesture, state: CropperState) {
  if (!baseline || !isEditable(state)) return undefined
  const { natural } = state
  const { crop, centre, distance, scale, selection } = baseline
  const constraints = constraintsOf(state)
  const now = centreOf(fingers)
  if (distance === 0) {
    const [dx, dy] = [(centre.x - now.x) / scale, (centre.y - now.y) / scale]
    return { reason: 'drag', crop: resizeCrop(crop, natural, 'move', dx, dy, constraints) } as const
  }
  // What was between the fingers stays between them.
  const held = { x: crop.x + (centre.x - selection.left) / scale, y: crop.y + (centre.y - selection.top) / scale }
  const zoom = (cropZoom(crop, natural) * distanceOf(fingers)) / distance
  const zoomed = zoomCrop(crop, natural, zoom, constraints, held)
  const zoomedScale = selection.width / zoomed.width
  const dx = held.x - (now.x - selection.left) / zoomedScale - zoomed.x
  const dy = held.y - (now.y - selection.top) / zoomedScale - zoomed.y
  return { reason: 'pinch', crop: resizeCrop(zoomed, natural, 'move', dx, dy, constraints) } as const
}

const pointOf = ({ clientX, clientY }: PointerEvent): Point => ({ x: clientX, y: clientY })

function centreOf(fingers: ReadonlyMap<number, Point>): Point {
  const points = [...fingers.values()]
  const mean = (values: readonly number[]) => values.reduce((sum, value) => sum + value, 0) / values.length
  return { x: mean(points.map(({ x }) => x)), y: mean(points.map(({ y }) => y)) }
}

function distanceOf(fingers: ReadonlyMap<number, Point>): number {
  const [a, b] = fingers.values()
  return a && b ? Math.hypot(a.x - b.x, a.y - b.y) : 0
}
