import { type Box, resizeBox, type ResizeHandle } from '#kit/editing/resize-box.ts'

/**
 * The part of a picture that is kept, in pixels of the picture as it is shown: turned by `rotation` (in quarter turns),
 * then mirrored.
 */
export type CropRect = Box & {
  readonly rotation: number
  readonly flipX: boolean
  readonly flipY: boolean
}
/** A crop as a page writes it. */
export type GivenCrop = Box & Partial<CropRect>

export type Size = { readonly width: number; readonly height: number }
type Point = { readonly x: number; readonly y: number }

export type CropConstraints = {
  /** The width over the height that the crop keeps. */
  readonly aspect?: number
  readonly minWidth: number
  readonly minHeight: number
  readonly maxZoom: number
}

/** "box": the selection moves over the whole picture. "frame": the picture moves behind the selection. */
export type CropMode = 'box' | 'frame'

/** How much of the largest crop is selected at first, so that its handles can be seen. */
const INITIAL_SHARE = 0.8

export const turnedSize = ({ width, height }: Size, rotation: number): Size =>
  rotation % 180 === 0 ? { width, height } : { width: height, height: width }

export const normalizeCrop = ({ x, y, width, height, rotation = 0, flipX, flipY }: GivenCrop): CropRect => ({
  x,
  y,
  width,
  height,
  rotation,
  flipX: !!flipX,
  flipY: !!flipY,
})

export const sameCrop = (a: CropRect, b: CropRect): boolean =>
  a.x === b.x &&
  a.y === b.y &&
  a.width === b.width &&
  a.height === b.height &&
  a.rotation === b.rotation &&
  a.flipX === b.flipX &&
  a.flipY === b.flipY

export function cropZoom(crop: CropRect, natural: Size): number {
  const turned = turnedSize(natural, crop.rotation)
  return Math.min(turned.width / crop.width, turned.height / crop.height)
}

export function largestCropSize(size: Size, aspect?: number): Size {
  if (!aspect) return size
  const width = Math.min(size.width, size.height * aspect)
  return { width, height: width / aspect }
}

/** The smallest size that a crop may have; never more than the picture has room for. */
export function minCropSize(turned: Size, { aspect, minWidth, minHeight, maxZoom }: CropConstraints): Size {
  const largest = largestCropSize(turned, aspect)
  const width = Math.max(minWidth, largest.width / maxZoom)
  const height = Math.max(minHeight, largest.height / maxZoom)
  if (!aspect) return { width: Math.min(width, largest.width), height: Math.min(height, largest.height) }
  const leading = Math.min(Math.max(width, height * aspect), largest.width)
  return { width: leading, height: leading / aspect }
}

export function initialCrop(natural: Size, constraints: CropConstraints, mode: CropMode): CropRect {
  const largest = largestCropSize(natural, constraints.aspect)
  const smallest = minCropSize(natural, constraints)
  const needed = Math.max(INITIAL_SHARE, smallest.width / largest.width, smallest.height / largest.height)
  const size = scaled(largest, mode === 'frame' ? 1 : needed)
  const upright = { rotation: 0, flipX: false, flipY: false }
  return roundCrop({ ...upright, ...centerCrop(size, centreOf({ x: 0, y: 0, ...natural }), natural) }, natural)
}

/** The crop after one of its handles, or all of it, was dragged. */
export function resizeCrop(
  crop: CropRect,
  natural: Size,
  handle: ResizeHandle,
  dx: number,
  dy: number,
  constraints: CropConstraints,
  keepAspect = false,
): CropRect {
  const turned = turnedSize(natural, crop.rotation)
  const aspect = constraints.aspect ?? (keepAspect ? crop.width / crop.height : undefined)
  const box = resizeBox(crop, handle, dx, dy, {
    bounds: { left: 0, top: 0, right: turned.width, bottom: turned.height },
    min: minCropSize(turned, { ...constraints, aspect }),
    aspect,
  })
  return roundCrop({ ...crop, ...box }, natural)
}

/** Zooms about a point of the picture, which keeps its place in the crop; about the centre when none is given. */
export function zoomCrop(
  crop: CropRect,
  natural: Size,
  zoom: number,
  constraints: CropConstraints,
  point: Point = centreOf(crop),
): CropRect {
  const turned = turnedSize(natural, crop.rotation)
  const aspect = constraints.aspect ?? crop.width / crop.height
  const largest = largestCropSize(turned, aspect)
  const smallest = minCropSize(turned, { ...constraints, aspect })
  const size = scaled(largest, 1 / clamp(zoom, 1, largest.width / smallest.width))
  const x = point.x - ((point.x - crop.x) * size.width) / crop.width
  const y = point.y - ((point.y - crop.y) * size.height) / crop.height
  return roundCrop({ ...crop, ...size, ...placed({ x, y }, size, turned) }, natural)
}

/** The crop that comes closest to the one asked for. */
export function constrainCrop(crop: CropRect, natural: Size, constraints: CropConstraints): CropRect {
  const size = constrainedSize(crop, turnedSize(natural, crop.rotation), constraints)
  return roundCrop({ ...crop, ...size }, natural)
}

/** Mirrors the picture; the crop stays on the same part of it. */
export function flipCrop(crop: CropRect, natural: Size, direction: 'horizontal' | 'vertical'): CropRect {
  const turned = turnedSize(natural, crop.rotation)
  return direction === 'horizontal'
    ? { ...crop, x: turned.width - crop.x - crop.width, flipX: !crop.flipX }
    : { ...crop, y: turned.height - crop.y - crop.height, flipY: !crop.flipY }
}

/** Gives the crop another aspect, around its centre and at its zoom as far as that goes. */
export function fitCropToAspect(crop: CropRect, natural: Size, constraints: CropConstraints): CropRect {
  const { aspect } = constraints
  if (!aspect || hasAspect(crop, aspect)) return crop
  const turned = turnedSize(natural, crop.rotation)
  const largest = largestCropSize(turned, aspect)
  const zoom = clamp(cropZoom(crop, natural), 1, largest.width / minCropSize(turned, constraints).width)
  return roundCrop({ ...crop, ...centerCrop(scaled(largest, 1 / zoom), centreOf(crop), turned) }, natural)
}

/** Turns the picture clockwise by quarter turns; the crop stays on the same part of it, as far as it still fits. */
export function rotateCrop(crop: CropRect, natural: Size, turns: number, constraints: CropConstraints): CropRect {
  let turning = crop
  for (let left = ((turns % 4) + 4) % 4; left > 0; left--) turning = turnOnce(turning, natural)
  const fitted = fitCropToAspect(turning, natural, constraints)
  const turned = turnedSize(natural, fitted.rotation)
  const size = constrainedSize(fitted, turned, constraints)
  return roundCrop({ ...fitted, ...centerCrop(size, centreOf(fitted), turned) }, natural)
}

/** Where picture and selection are on the screen, and how large a pixel of the picture is there. */
export type CropLayout = { readonly scale: number; readonly image: ScreenRect; readonly selection: ScreenRect }
export type ScreenRect = Size & { readonly left: number; readonly top: number }

export function layoutCrop(
  crop: CropRect,
  natural: Size,
  box: ScreenRect,
  mode: CropMode,
  aspect = crop.width / crop.height,
): CropLayout {
  const turned = turnedSize(natural, crop.rotation)
  if (mode === 'frame') {
    const selection = centredIn(box, largestCropSize(box, aspect))
    const scale = selection.width / crop.width
    const image = { left: selection.left - crop.x * scale, top: selection.top - crop.y * scale }
    return { scale, selection, image: { ...image, ...scaled(turned, scale) } }
  }
  const scale = Math.min(box.width / turned.width, box.height / turned.height)
  const image = centredIn(box, scaled(turned, scale))
  const selection = { left: image.left + crop.x * scale, top: image.top + crop.y * scale }
  return { scale, image, selection: { ...selection, ...scaled(crop, scale) } }
}

/** Whole pixels; what rounding pushes over the picture's edge comes back inside. */
function roundCrop(crop: CropRect, natural: Size): CropRect {
  const width = Math.max(1, Math.round(crop.width))
  const height = Math.max(1, Math.round(crop.height))
  const place = { x: Math.round(crop.x), y: Math.round(crop.y) }
  return { ...crop, ...placed(place, { width, height }, turnedSize(natural, crop.rotation)), width, height }
}

function constrainedSize(crop: CropRect, turned: Size, constraints: CropConstraints): Size {
  const { aspect } = constraints
  const smallest = minCropSize(turned, constraints)
  const largest = largestCropSize(turned, aspect)
  const isFitting = !aspect || hasAspect(crop, aspect)
  const wanted = isFitting ? crop.width : Math.min(crop.width, crop.height * aspect)
  const width = clamp(wanted, smallest.width, largest.width)
  if (!aspect) return { width, height: clamp(crop.height, smallest.height, largest.height) }
  return { width, height: isFitting && width === crop.width ? crop.height : width / aspect }
}

/** A mirrored picture turns with its mirror axis, else it would turn the other way. */
function turnOnce(crop: CropRect, natural: Size): CropRect {
  const { x, y, width, height, rotation, flipX, flipY } = crop
  const turned = turnedSize(natural, rotation)
  return {
    x: turned.height - y - height,
    y: x,
    width: height,
    height: width,
    rotation: (((rotation + 90) % 360) + 360) % 360,
    flipX: flipY,
    flipY: flipX,
  }
}

/** Off by a pixel is a matter of rounding. */
const hasAspect = ({ width, height }: Size, aspect: number) => Math.abs(width / aspect - height) <= 1

const centreOf = ({ x, y, width, height }: Box): Point => ({ x: x + width / 2, y: y + height / 2 })

const scaled = ({ width, height }: Size, factor: number): Size => ({ width: width * factor, height: height * factor })

const placed = ({ x, y }: Point, size: Size, turned: Size): Point => ({
  x: clamp(x, 0, turned.width - size.width),
  y: clamp(y, 0, turned.height - size.height),
})

/** A box of the size about the point, as far as that lies inside the picture. */
const centerCrop = (size: Size, point: Point, turned: Size): Box => ({
  ...placed({ x: point.x - size.width / 2, y: point.y - size.height / 2 }, size, turned),
  ...size,
})

const centredIn = (box: ScreenRect, { width, height }: Size): ScreenRect => ({
  left: box.left + (box.width - width) / 2,
  top: box.top + (box.height - height) / 2,
  width,
  height,
})

const clamp = (value: number, low: number, high: number) => Math.max(low, Math.min(value, high))
