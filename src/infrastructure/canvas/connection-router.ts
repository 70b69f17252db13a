import { BOX_HEIGHT, BOX_WIDTH } from '../design/resource-box.ts'
import type { Side } from './connection-ends.ts'
import type { Point, Polyline } from './place-edge-labels.ts'

export type LineEnd = Point & { readonly side: Side }
/** A connection that looks for its way around the boxes. */
export type Line = {
  readonly id: string
  readonly from: string
  readonly to: string
  readonly start: LineEnd
  readonly end: LineEnd
}
export type Box = Point & { readonly id: string }

export type RouteBatch = { readonly boxes: readonly Box[]; readonly lines: readonly Line[] }
/** For each line the points between its ends; nothing where there is no way. */
export type RouteAnswer = readonly (Polyline | undefined)[]

export type ConnectionRouter = ReturnType<typeof createConnectionRouter>

/** Small, so that a box that is dragged doesn't wait for all others. */
const LINES_AT_A_TIME = 12
/** A box this near to a line may change its way. */
const NEAR = 40

type Entry = { line: Line; points?: Polyline; stale: boolean }

/**
 * Finds the ways of connections beside the page. It asks for few at a time and for the latest changes first; until an
 * answer comes a line keeps its last way.
 */
export function createConnectionRouter(startWorker: () => Worker) {
  const entries = new Map<string, Entry>()
  const listeners = new Map<string, () => void>()
  let boxes: readonly Box[] = []
  let worker: Worker | undefined
  let isAsking = false
  let isPlanned = false

  const plan = () => {
    if (isPlanned || isAsking) return
    isPlanned = true
    queueMicrotask(ask)
  }

  function ask() {
    isPlanned = false
    const asked = Array.from(entries.values())
      .filter(entry => entry.stale)
      .slice(-LINES_AT_A_TIME)
    if (asked.length === 0) return
    worker ??= startWorker()
    isAsking = true
    for (const entry of asked) entry.stale = false
    worker.onmessage = ({ data }: MessageEvent<RouteAnswer>) => {
      isAsking = false
      for (const [index, entry] of asked.entries()) {
        entry.points = data[index]
        listeners.get(entry.line.id)?.()
      }
      plan()
    }
    // These connections stay as they are; the others still get their ways.
    worker.onerror = ({ error, message }) => {
      reportError(error ?? new Error(`No ways for connections: ${message}`))
      isAsking = false
      plan()
    }
    worker.postMessage({ boxes, lines: asked.map(({ line }) => line) } satisfies RouteBatch)
  }

  return {
    setBoxes(next: readonly Box[]) {
      const moved = movedPlaces(boxes, next)
      boxes = next
      if (moved.length === 0) return
      for (const entry of entries.values()) if (moved.some(box => isNear(entry, box))) entry.stale = true
      plan()
    },
    setLine(line: Line) {
      const points = entries.get(line.id)?.points
      entries.delete(line.id) // the latest stands last
      entries.set(line.id, { line, points, stale: true })
      plan()
    },
    removeLine: (id: string) => void entries.delete(id),
    pointsOf: (id: string) => entries.get(id)?.points,
    /** Only the connection itself follows its way. */
    subscribe(id: string, listener: () => void) {
      listeners.set(id, listener)
      return () => {
        if (listeners.get(id) === listener) listeners.delete(id)
      }
    },
    stop() {
      worker?.terminate()
      worker = undefined
      isAsking = false
    },
  }
}

/** Where boxes have come, gone, or both. */
function movedPlaces(before: readonly Box[], after: readonly Box[]): readonly Point[] {
  const old = new Map(before.map(box => [box.id, box]))
  const moved: Point[] = []
  for (const box of after) {
    const was = old.get(box.id)
    old.delete(box.id)
    if (was?.x === box.x && was.y === box.y) continue
    moved.push(box)
    if (was) moved.push(was)
  }
  return [...moved, ...old.values()]
}

function isNear({ line, points = [] }: Entry, box: Point): boolean {
  let [left, right, top, bottom] = [line.start.x, line.start.x, line.start.y, line.start.y]
  for (const [x = line.end.x, y = line.end.y] of [...points, []]) {
    left = Math.min(left, x)
    right = Math.max(right, x)
    top = Math.min(top, y)
    bottom = Math.max(bottom, y)
  }
  return (
    box.x - NEAR < right && box.x + BOX_WIDTH + NEAR > left && box.y - NEAR < bottom && box.y + BOX_HEIGHT + NEAR > top
  )
}
