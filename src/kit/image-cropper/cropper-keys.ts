import type { ResizeHandle } from '#kit/editing/resize-box.ts'
import type { CropEdits } from './crop-edits.ts'
import { cropZoom, resizeCrop, rotateCrop, zoomCrop } from './crop-geometry.ts'

const ARROWS: Readonly<Record<string, readonly [x: number, y: number]>> = {
  ArrowLeft: [-1, 0],
  ArrowRight: [1, 0],
  ArrowUp: [0, -1],
  ArrowDown: [0, 1],
}
const ZOOMS: Readonly<Record<string, number>> = { '+': 1.25, '=': 1.25, '-': 0.8, _: 0.8 }
const LARGE_STEP = 10

/** Changes the crop by a key on one of its handles, or on all of it; the scale is that of the picture on the screen. */
export function editByKey(edits: CropEdits, event: KeyboardEvent, handle: ResizeHandle, scale: number) {
  if (event.altKey || event.ctrlKey || event.metaKey) return
  const { key, shiftKey } = event
  const arrow = ARROWS[key]
  const zoom = ZOOMS[key]
  if (arrow) {
    const [x, y] = arrow
    const isAcross = x !== 0
    if ((isAcross && /^[ns]$/.test(handle)) || (!isAcross && /^[ew]$/.test(handle))) return
    // A step can be seen, however small the picture is shown.
    const step = Math.max(1, Math.round(1 / scale)) * (shiftKey ? LARGE_STEP : 1)
    edits.once((crop, natural, limits) => resizeCrop(crop, natural, handle, x * step, y * step, limits), {
      reason: 'step-key',
      event,
    })
  } else if (zoom) {
    edits.once((crop, natural, limits) => zoomCrop(crop, natural, cropZoom(crop, natural) * zoom, limits), {
      reason: 'zoom-key',
      event,
    })
  } else if (key === 'r' || key === 'R') {
    edits.once((crop, natural, limits) => rotateCrop(crop, natural, shiftKey ? -1 : 1, limits), {
      reason: 'rotate-key',
      event,
    })
  } else return
  event.preventDefault()
}
