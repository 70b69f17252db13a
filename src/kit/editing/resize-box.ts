import { clamp } from '#kit/behaviours/numbers/step-grid.ts'

export type Box = { readonly x: number; readonly y: number; readonly width: number; readonly height: number }
export type ResizeHandle = 'n' | 's' | 'e' | 'w' | 'ne' | 'nw' | 'se' | 'sw' | 'move'
type Size = { readonly width: number; readonly height: number }
export type ResizeLimits = {
  readonly bounds?: { readonly left: number; readonly top: number; readonly right: number; readonly bottom: number }
  readonly min?: Size
  readonly max?: Size
  /** The width over the height that the box keeps. */
  readonly aspect?: number
}

export const resizeCursors: { readonly [handle in ResizeHandle]: string } = {
  n: 'ns-resize',
  s: 'ns-resize',
  e: 'ew-resize',
  w: 'ew-resize',
  ne: 'nesw-resize',
  sw: 'nesw-resize',
  nw: 'nwse-resize',
  se: 'nwse-resize',
  move: 'move',
}

const UNBOUNDED = { left: -Infinity, top: -Infinity, right: Infinity, bottom: Infinity }

/** The box after one of its handles, or all of it, was dragged by the distance. */
export function resizeBox(box: Box, handle: ResizeHandle, dx: number, dy: number, limits: ResizeLimits = {}): Box {
  const { bounds = UNBOUNDED, min = { width: 1, height: 1 }, max = { width: Infinity, height: Infinity } } = limits
  const { left, top, right, bottom } = bounds
  const { x, y, width, height } = box
  if (handle === 'move') {
    return {
      x: clamp(x + dx, left, Math.max(left, right - width)),
      y: clamp(y + dy, top, Math.max(top, bottom - height)),
      width,
      height,
    }
  }
  const across = axisOf(x, width, dx, edgeOf(handle, 'w', 'e'), left, right, max.width)
  const down = axisOf(y, height, dy, edgeOf(handle, 'n', 's'), top, bottom, max.height)
  const size = limits.aspect
    ? sizeInAspect(box, across, down, min, limits.aspect)
    : {
        width: clamp(across.size, min.width, Math.max(min.width, across.room)),
        height: clamp(down.size, min.height, Math.max(min.height, down.room)),
      }
  return { x: across.place(size.width), y: down.place(size.height), ...size }
}

/** Which edge of an axis moves: the first, the second or none. */
type Edge = -1 | 0 | 1
type Axis = {
  readonly edge: Edge
  /** The size that was asked for. */
  readonly size: number
  /** The size that fits while the opposite edge stays. */
  readonly room: number
  /** The size that fits around the centre. */
  readonly centredRoom: number
  readonly place: (size: number) => number
}

const edgeOf = (handle: ResizeHandle, first: string, second: string): Edge =>
  handle.includes(first) ? -1 : handle.includes(second) ? 1 : 0

function axisOf(start: number, size: number, delta: number, edge: Edge, low: number, high: number, max: number): Axis {
  const fixed = edge < 0 ? start + size : start
  const centre = start + size / 2
  return {
    edge,
    size: size + edge * delta,
    room: Math.min(max, edge < 0 ? fixed - low : high - fixed),
    centredRoom: Math.min(max, 2 * Math.min(centre - low, high - centre)),
    place: next => (edge === 0 ? centre - next / 2 : edge < 0 ? fixed - next : fixed),
  }
}

function sizeInAspect(box: Box, across: Axis, down: Axis, min: Size, aspect: number): Size {
  const wanted = isWidthLeading(box, across, down, aspect) ? across.size : down.size * aspect
  const roomOf = (axis: Axis) => (axis.edge === 0 ? axis.centredRoom : axis.room)
  const lowest = Math.max(min.width, min.height * aspect)
  const width = clamp(wanted, lowest, Math.min(roomOf(across), roomOf(down) * aspect))
  return { width, height: width / aspect }
}

/** A side leads its own dimension, a corner the one that changes more. */
function isWidthLeading({ width, height }: Box, across: Axis, down: Axis, aspect: number): boolean {
  if (across.edge === 0 || down.edge === 0) return across.edge !== 0
  if (width === 0 || height === 0) return across.size >= down.size * aspect
  return Math.abs(across.size / width - 1) >= Math.abs(down.size / height - 1)
}
