import { BOX_HEIGHT, BOX_WIDTH } from '../design/resource-box.ts'

export type Point = { readonly x: number; readonly y: number }
/** Without y, or without both, a point ends no segment. */
export type Polyline = readonly (readonly number[])[]

/** Where a connection runs, and how far along it its label would like to stand. */
export type LabelRoute = { readonly id: string; readonly points: Polyline; readonly fraction: number }
/** `anchor` is the spot on the line, when the label had to stand beside it. */
export type LabelPoint = Point & { readonly anchor?: Point }

/** Labels are taken for this large; they can be narrower. */
const LABEL_WIDTH = 128
const LABEL_HEIGHT = 40
/** So far from both ends a label is put, and so far it is moved, where the line is long enough. */
const PREFERRED_END = 70
const NEAREST_END = 24
const STEPS = 20

/** Places labels in the order of their ids, so that each stands where it stood the last time. */
export function placeEdgeLabels(routes: readonly LabelRoute[], boxes: readonly Point[]): Map<string, LabelPoint> {
  const blocks = boxes.map(blockAroundBox)
  const placed: LabelPoint[] = []
  const points = new Map<string, LabelPoint>()
  for (const { id, points: line, fraction } of routes.toSorted((a, b) => a.id.localeCompare(b.id))) {
    const point = findPlace(line, fraction, { boxes, placed, blocks })
    if (!point) continue
    placed.push(point)
    blocks.push(blockAroundLabel(point))
    points.set(id, point)
  }
  return points
}

/** The nearest spot on the line that is free, or beside it; nothing where there is none. */
export const placeEdgeLabel = (
  line: Polyline,
  fraction: number,
  boxes: readonly Point[],
  placed: readonly Point[],
): LabelPoint | undefined =>
  findPlace(line, fraction, { boxes, placed, blocks: [...boxes.map(blockAroundBox), ...placed.map(blockAroundLabel)] })

/** What labels make room for, and where no label's centre can be because of it. */
type Obstacles = {
  readonly boxes: readonly Point[]
  readonly placed: readonly Point[]
  readonly blocks: readonly Block[]
}

function findPlace(line: Polyline, fraction: number, obstacles: Obstacles): LabelPoint | undefined {
  const segments = segmentsOf(line)
  for (const spot of spotsOn(segments, fraction)) if (isFree(spot, obstacles)) return spot
  for (const anchor of spotsOn(segments, fraction)) {
    const escape = escapesFrom(anchor, obstacles.blocks).find(
      point => isFree(point, obstacles) && !obstacles.boxes.some(box => touchesBox(anchor, point, box)),
    )
    if (escape) return { ...escape, anchor }
  }
  return undefined
}

type Segment = { readonly from: Point; readonly to: Point; readonly length: number }

/** Lines keep their segments while they are placed again and again. */
const knownSegments = new WeakMap<Polyline, readonly Segment[]>()

function segmentsOf(line: Polyline): readonly Segment[] {
  const known = knownSegments.get(line)
  if (known) return known
  const segments: Segment[] = []
  let from: Point | undefined
  for (const [x, y] of line) {
    if (x === undefined || y === undefined) continue
    const to = { x, y }
    if (from) segments.push({ from, to, length: Math.hypot(x - from.x, y - from.y) })
    from = to
  }
  knownSegments.set(line, segments)
  return segments
}

/** From the preferred spot outwards, to both sides in turn. */
function* spotsOn(segments: readonly Segment[], fraction: number): Generator<Point> {
  const length = segments.reduce((sum, segment) => sum + segment.length, 0)
  const end = Math.min(PREFERRED_END, length / 2)
  const preferred = Math.min(length - end, Math.max(end, length * fraction))
  const nearest = Math.min(NEAREST_END, length / 2)
  for (let step = 0; step <= STEPS; step += 1) {
    const away = (step * length) / STEPS
    for (const distance of step === 0 ? [preferred] : [preferred + away, preferred - away]) {
      const isOnLine = distance >= nearest && distance <= length - nearest
      const point = isOnLine ? pointAt(segments, distance) : undefined
      if (point) yield point
    }
  }
}

function pointAt(segments: readonly Segment[], distance: number): Point | undefined {
  let left = distance
  for (const { from, to, length } of segments) {
    if (length > 0 && left <= length) {
      const share = left / length
      return { x: from.x + (to.x - from.x) * share, y: from.y + (to.y - from.y) * share }
    }
    left -= length
  }
  return undefined
}

const isFree = ({ x, y }: Point, { boxes, placed }: Obstacles) =>
  !boxes.some(
    box =>
      x + LABEL_WIDTH / 2 > box.x &&
      x - LABEL_WIDTH / 2 < box.x + BOX_WIDTH &&
      y + LABEL_HEIGHT / 2 > box.y &&
      y - LABEL_HEIGHT / 2 < box.y + BOX_HEIGHT,
  ) && !placed.some(label => Math.abs(label.x - x) < LABEL_WIDTH && Math.abs(label.y - y) < LABEL_HEIGHT)

type Block = { readonly left: number; readonly right: number; readonly top: number; readonly bottom: number }

const blockAroundBox = ({ x, y }: Point): Block => ({
  left: x - LABEL_WIDTH / 2,
  right: x + BOX_WIDTH + LABEL_WIDTH / 2,
  top: y - LABEL_HEIGHT / 2,
  bottom: y + BOX_HEIGHT + LABEL_HEIGHT / 2,
})

const blockAroundLabel = ({ x, y }: Point): Block => ({
  left: x - LABEL_WIDTH,
  right: x + LABEL_WIDTH,
  top: y - LABEL_HEIGHT,
  bottom: y + LABEL_HEIGHT,
})

/** Straight up, down, left and right out of what is in the way; the nearest first. */
function escapesFrom({ x, y }: Point, blocks: readonly Block[]): readonly Point[] {
  const above = blocks.filter(({ left, right }) => left < x && x < right)
  const beside = blocks.filter(({ top, bottom }) => top < y && y < bottom)
  const upAndDown = waysOut(
    y,
    above.map(({ top, bottom }) => [top, bottom]),
  )
  const leftAndRight = waysOut(
    x,
    beside.map(({ left, right }) => [left, right]),
  )
  return [...upAndDown.map(end => ({ x, y: end })), ...leftAndRight.map(end => ({ x: end, y }))].toSorted(
    (a, b) => Math.abs(a.x - x) + Math.abs(a.y - y) - Math.abs(b.x - x) - Math.abs(b.y - y),
  )
}

/** The two ends of the stretch that holds the place, after stretches that overlap were joined. */
function waysOut(place: number, stretches: readonly (readonly [start: number, end: number])[]): readonly number[] {
  let start = Number.NEGATIVE_INFINITY
  let end = Number.NEGATIVE_INFINITY
  for (const [nextStart, nextEnd] of stretches.toSorted(([a], [b]) => a - b)) {
    if (nextStart < end) {
      end = Math.max(end, nextEnd)
      continue
    }
    if (start < place && place < end) break
    start = nextStart
    end = nextEnd
  }
  return start < place && place < end ? [end, start] : []
}

/** Whether a straight line up, down or across meets a resource's box; touching counts. */
const touchesBox = (from: Point, to: Point, box: Point) =>
  Math.max(from.x, to.x) >= box.x &&
  Math.min(from.x, to.x) <= box.x + BOX_WIDTH &&
  Math.max(from.y, to.y) >= box.y &&
  Math.min(from.y, to.y) <= box.y + BOX_HEIGHT
