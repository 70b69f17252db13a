import type { Attributes } from '#kit/core/parts/part.ts'
import { resizeCursors, type ResizeHandle } from '#kit/editing/resize-box.ts'
import { minCropSize, turnedSize } from './crop-geometry.ts'
import { constraintsOf, type CropperState, isInactive, layoutOf, zoomOf } from './cropper-state.ts'

export type HandlePosition = Exclude<ResizeHandle, 'move'>

/** What each handle is called, and where it stands on the selection. */
const HANDLES: Readonly<Record<HandlePosition, readonly [label: string, across: number, down: number]>> = {
  n: ['Top edge', 0.5, 0],
  e: ['Right edge', 1, 0.5],
  s: ['Bottom edge', 0.5, 1],
  w: ['Left edge', 0, 0.5],
  ne: ['Top right corner', 1, 0],
  nw: ['Top left corner', 0, 0],
  se: ['Bottom right corner', 1, 1],
  sw: ['Bottom left corner', 0, 1],
}

export const partState = (state: CropperState) => ({
  crop: state.crop,
  zoom: zoomOf(state),
  loading: state.status === 'loading',
  error: state.status === 'error',
  dragging: state.dragging !== null,
  mode: state.mode,
  shape: state.shape,
  disabled: state.disabled,
})

export const commonAttrs = ({ mode, shape, status, disabled }: CropperState): Attributes => ({
  'data-mode': mode,
  'data-shape': shape,
  'data-loading': status === 'loading' ? '' : null,
  'data-error': status === 'error' ? '' : null,
  'data-disabled': disabled ? '' : null,
})

export const draggingAttrs = ({ dragging }: CropperState): Attributes => ({ 'data-dragging': dragging ? '' : null })

export const controlAttrs = (state: CropperState): Attributes => ({
  ...commonAttrs(state),
  disabled: isInactive(state) ? '' : null,
})

export const viewportAttrs = (state: CropperState): Attributes => ({
  ...commonAttrs(state),
  style: styleText({
    position: 'relative',
    overflow: 'hidden',
    'user-select': 'none',
    'touch-action': state.mode === 'frame' && 'none',
    cursor: state.mode === 'frame' && !isInactive(state) && 'move',
  }),
})

export function liveViewportAttrs(state: CropperState): Attributes {
  const { crop, natural } = state
  const turned = crop && natural && turnedSize(natural, crop.rotation)
  const style = turned && `--image-cropper-aspect-ratio:${turned.width} / ${turned.height}`
  return { ...draggingAttrs(state), style }
}

export function liveImageAttrs(state: CropperState): Attributes {
  const { crop, natural } = state
  const layout = layoutOf(state)
  if (!layout || !crop || !natural) return {}
  const { image, scale } = layout
  const mirror = `scale(${crop.flipX ? -1 : 1}, ${crop.flipY ? -1 : 1})`
  const style = styleText({
    position: 'absolute',
    left: px(image.left + image.width / 2),
    top: px(image.top + image.height / 2),
    width: px(natural.width * scale),
    height: px(natural.height * scale),
    'max-width': 'none',
    'max-height': 'none',
    transform: `translate(-50%, -50%) ${mirror} rotate(${crop.rotation}deg)`,
  })
  return { style }
}

export const selectionAttrs = (state: CropperState): Attributes => ({
  ...commonAttrs(state),
  ...sliderAttrs(state, state.status === 'loaded'),
  'aria-label': 'Crop',
  'aria-roledescription': 'crop area',
  'aria-valuemin': '0',
  style: styleText({
    position: 'absolute',
    'touch-action': state.mode === 'box' && 'none',
    cursor: state.mode === 'box' && !isInactive(state) && 'move',
  }),
})

export function liveSelectionAttrs(state: CropperState): Attributes {
  const { crop, natural } = state
  if (!crop) return { ...draggingAttrs(state), 'aria-valuenow': '0' }
  const { x, y, width, height, rotation } = crop
  const rect = layoutOf(state)?.selection
  return {
    ...draggingAttrs(state),
    'aria-valuenow': String(x),
    'aria-valuemax': natural && String(turnedSize(natural, rotation).width - width),
    'aria-valuetext': `${width} by ${height} pixels, at ${x}, ${y}`,
    style:
      rect && styleText({ left: px(rect.left), top: px(rect.top), width: px(rect.width), height: px(rect.height) }),
  }
}

export const handleAttrs = (state: CropperState, position: HandlePosition): Attributes => ({
  ...commonAttrs(state),
  ...sliderAttrs(state, state.status === 'loaded' && state.mode === 'box'),
  'aria-label': HANDLES[position][0],
  'aria-roledescription': 'resize handle',
  'aria-orientation': isUpright(position) ? 'vertical' : 'horizontal',
  'data-position': position,
  style: styleText({
    position: 'absolute',
    cursor: !isInactive(state) && resizeCursors[position],
    'touch-action': 'none',
  }),
})

export function liveHandleAttrs(state: CropperState, position: HandlePosition): Attributes {
  const { crop, natural, dragging } = state
  const rect = layoutOf(state)?.selection
  if (!crop || !natural || !rect) return {}
  const [, across, down] = HANDLES[position]
  const turned = turnedSize(natural, crop.rotation)
  const side = isUpright(position) ? 'height' : 'width'
  return {
    'data-dragging': dragging === position ? '' : null,
    'aria-valuenow': String(crop[side]),
    'aria-valuemin': String(Math.ceil(minCropSize(turned, constraintsOf(state))[side])),
    'aria-valuemax': String(turned[side]),
    'aria-valuetext': `${crop.width} by ${crop.height} pixels`,
    style: styleText({ left: px(rect.left + across * rect.width), top: px(rect.top + down * rect.height) }),
  }
}

const sliderAttrs = (state: CropperState, isShown: boolean): Attributes => ({
  hidden: isShown ? null : '',
  tabindex: isInactive(state) ? null : '0',
  'aria-disabled': state.disabled ? 'true' : null,
})

const isUpright = (position: HandlePosition) => position === 'n' || position === 's'

const px = (length: number) => `${Math.round(length * 100) / 100}px`

const styleText = (properties: Readonly<Record<string, string | false>>): string =>
  Object.entries(properties)
    .flatMap(([property, value]) => (value === false ? [] : `${property}:${value}`))
    .join(';')
