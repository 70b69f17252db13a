import type { Store } from '#kit/core/state/store.ts'
import type { CropEdits } from './crop-edits.ts'
import { cropZoom, zoomCrop } from './crop-geometry.ts'
import { constraintsOf, type CropperState, isEditable, layoutOf } from './cropper-state.ts'

/** How long the wheel must rest before its zoom counts as done. */
const REST_MS = 300
const LINE_PX = 16
/** Wheels with large steps zoom no faster than trackpads. */
const MAX_STEP_PX = 50
const ZOOM_PER_PX = 0.01

/** Zooms the picture behind the selection about the pointer. */
export function createWheelZoom(store: Store<CropperState>, edits: CropEdits) {
  let timer: ReturnType<typeof setTimeout> | undefined
  let last: WheelEvent | undefined
  const finish = () => {
    if (!last) return
    const event = last
    last = undefined
    clearTimeout(timer)
    edits.end({ reason: 'wheel', event })
  }
  return {
    /** Ends what the wheel has begun. */
    finish,
    wheel: (event: WheelEvent, viewport: HTMLElement) => {
      const state = store.get()
      const layout = layoutOf(state)
      if (state.mode !== 'frame' || !isEditable(state) || !layout) return
      event.preventDefault()
      const { left, top } = viewport.getBoundingClientRect()
      const point = {
        x: (event.clientX - left - viewport.clientLeft - layout.image.left) / layout.scale,
        y: (event.clientY - top - viewport.clientTop - layout.image.top) / layout.scale,
      }
      const { crop, natural } = state
      const zoom = cropZoom(crop, natural) * Math.exp(-stepOf(event, viewport) * ZOOM_PER_PX)
      if (!edits.isRunning()) {
        edits.begin()
        last = event
      }
      edits.write(zoomCrop(crop, natural, zoom, constraintsOf(state), point), { reason: 'wheel', event })
      if (!last) return
      last = event
      clearTimeout(timer)
      timer = setTimeout(finish, REST_MS)
    },
  }
}

function stepOf({ deltaY, deltaMode }: WheelEvent, { clientHeight }: HTMLElement): number {
  const units: Readonly<Record<number, number>> = {
    [WheelEvent.DOM_DELTA_LINE]: LINE_PX,
    [WheelEvent.DOM_DELTA_PAGE]: clientHeight,
  }
  const step = deltaY * (units[deltaMode] ?? 1)
  return Math.max(-MAX_STEP_PX, Math.min(step, MAX_STEP_PX))
}
