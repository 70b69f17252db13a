export type Size = { readonly width: number; readonly height: number }
/** A rectangle in the viewport. */
export type Box = Size & { readonly x: number; readonly y: number }

export type PhysicalSide = 'top' | 'bottom' | 'left' | 'right'
export type Side = PhysicalSide | 'start' | 'end' | 'inline-start' | 'inline-end'
export type Align = 'start' | 'center' | 'end'

export type PlacementRequest = {
  readonly side: Side
  readonly align: Align
  /** Between the anchor and the popup. */
  readonly sideOffset: number
  /** Along the side: away from the start, or inwards from the end. */
  readonly alignOffset: number
  /** What stays free at the edges of the viewport. */
  readonly collisionPadding: number
  /** The popup already overlapped its anchor. */
  readonly inside: boolean
  readonly rtl: boolean
  /** What the popup would be higher by, had it the room. */
  readonly cut?: number
}
export type Placement = {
  readonly x: number
  readonly y: number
  /** The side used, which may be the opposite of the one asked for. */
  readonly side: PhysicalSide
  readonly align: Align
  /** What the popup may fill on this side. */
  readonly available: Size
  /** The popup fits on neither side, so it overlaps its anchor. */
  readonly inside: boolean
}

const opposites = { top: 'bottom', bottom: 'top', left: 'right', right: 'left' } as const

/** Where a popup of this size belongs in the viewport. */
export function computePlacement(anchor: Box, popup: Size, viewport: Box, request: PlacementRequest): Placement {
  const { align, collisionPadding } = request
  const wanted = physicalSide(request.side, request.rtl)
  const room = shrink(viewport, collisionPadding)
  const overflowOf = (size: Size, side: PhysicalSide) =>
    sideOverflow(side, basePosition(side, anchor, size, request), size, room)
  const whole = { ...popup, height: popup.height + (request.cut ?? 0) }
  const overflowOn = (side: PhysicalSide) => overflowOf(whole, side)
  const opposite = opposites[wanted]
  const overflow = overflowOn(wanted)
  const side = overflow > 0 && overflowOn(opposite) < overflow ? opposite : wanted

  const { main, cross } = axesOf(side)
  const base = basePosition(side, anchor, popup, request)
  const available = availableSize(side, anchor, room, request.sideOffset)
  const isTall = anchor[main.length] >= popup[main.length] || request.inside
  const inside = popup[main.length] > 0 && isTall && overflowOf(popup, side) > 0
  const position = { ...base }
  if (inside) {
    position[main.start] = clampInto(clampInto(base[main.start], popup, room, main), popup, anchor, main)
    available[main.length] = Math.max(0, room[main.length])
  }
  position[cross.start] = keepVisible(base[cross.start], anchor, popup, room, cross)
  return { ...position, side, align, available, inside }
}

/** The side on the screen: a logical one follows the writing direction. */
export function physicalSide(side: Side, rtl: boolean): PhysicalSide {
  if (side === 'start' || side === 'inline-start') return rtl ? 'right' : 'left'
  if (side === 'end' || side === 'inline-end') return rtl ? 'left' : 'right'
  return side
}

/** Along the top and bottom sides, start and end follow the writing direction. */
export function physicalAlign(align: Align, side: PhysicalSide, rtl: boolean): Align {
  if (!rtl || align === 'center' || !isVertical(side)) return align
  return align === 'start' ? 'end' : 'start'
}

export const isVertical = (side: PhysicalSide): boolean => side === 'top' || side === 'bottom'
export const oppositeSide = (side: PhysicalSide): PhysicalSide => opposites[side]

export const clampBetween = (value: number, low: number, high: number): number =>
  Math.min(Math.max(value, low), Math.max(low, high))

type Axis = { readonly start: 'x' | 'y'; readonly length: 'width' | 'height' }
const HORIZONTAL: Axis = { start: 'x', length: 'width' }
const VERTICAL: Axis = { start: 'y', length: 'height' }

/** The axis on which the popup lies beside its anchor, and the one along the side. */
export const axesOf = (side: PhysicalSide): { readonly main: Axis; readonly cross: Axis } =>
  isVertical(side) ? { main: VERTICAL, cross: HORIZONTAL } : { main: HORIZONTAL, cross: VERTICAL }

const isAfter = (side: PhysicalSide) => side === 'bottom' || side === 'right'
const endOf = (box: Box, { start, length }: Axis) => box[start] + box[length]

function shrink({ x, y, width, height }: Box, padding: number): Box {
  return { x: x + padding, y: y + padding, width: width - 2 * padding, height: height - 2 * padding }
}

function basePosition(side: PhysicalSide, anchor: Box, popup: Size, request: PlacementRequest) {
  const { main, cross } = axesOf(side)
  const { sideOffset, alignOffset } = request
  const align = physicalAlign(request.align, side, request.rtl)
  const position = { x: 0, y: 0 }
  position[main.start] = isAfter(side)
    ? endOf(anchor, main) + sideOffset
    : anchor[main.start] - popup[main.length] - sideOffset
  const slack = anchor[cross.length] - popup[cross.length]
  if (align === 'end') position[cross.start] = anchor[cross.start] + slack - alignOffset
  else position[cross.start] = anchor[cross.start] + (align === 'center' ? slack / 2 : 0) + alignOffset
  return position
}

/** How far the popup reaches out of the room; below 0 it fits. */
function sideOverflow(side: PhysicalSide, position: { x: number; y: number }, popup: Size, room: Box): number {
  const { main } = axesOf(side)
  const start = position[main.start]
  return isAfter(side) ? start + popup[main.length] - endOf(room, main) : room[main.start] - start
}

function availableSize(side: PhysicalSide, anchor: Box, room: Box, sideOffset: number) {
  const { main } = axesOf(side)
  const available = { width: Math.max(0, room.width), height: Math.max(0, room.height) }
  const left = isAfter(side)
    ? endOf(room, main) - endOf(anchor, main) - sideOffset
    : anchor[main.start] - sideOffset - room[main.start]
  available[main.length] = Math.max(0, left)
  return available
}

const clampInto = (value: number, popup: Size, box: Box, axis: Axis) =>
  clampBetween(value, box[axis.start], endOf(box, axis) - popup[axis.length])

/** Moves the popup into the room, but never so far that it leaves its anchor. */
function keepVisible(value: number, anchor: Box, popup: Size, room: Box, axis: Axis): number {
  const moved = clampInto(value, popup, room, axis)
  return moved === value ? value : clampBetween(moved, anchor[axis.start] - popup[axis.length], endOf(anchor, axis))
}
