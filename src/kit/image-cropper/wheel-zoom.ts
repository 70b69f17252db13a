import { wheelZoom } from '#kit/behaviours/wheel.ts'
import type { Store } from '#kit/core/state/store.ts'
import type { CropEdits } from './crop-edits.ts'
import { cropZoom, zoomCrop } from './crop-geometry.ts'
import { constraintsOf, type CropperState, isEditable, layoutOf } from './cropper-state.ts'

/** How long the wheel must rest before its zoom counts as done. */
const REST_MS = 300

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
      const zoom = cropZoom(crop, natural) * wheelZoom(event, viewport.clientHeight)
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
