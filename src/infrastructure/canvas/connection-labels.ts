import { sameJson } from '#src/records/same-json.ts'
import { type LabelPoint, type LabelRoute, placeEdgeLabel, placeEdgeLabels, type Point } from './place-edge-labels.ts'

export type ConnectionLabels = ReturnType<typeof createConnectionLabels>

/** Finds a place for every connection's label, once for each picture of the page. */
export function createConnectionLabels() {
  const routes = new Map<string, LabelRoute>()
  const listeners = new Map<string, () => void>()
  let boxes: readonly Point[] = []
  let points: ReadonlyMap<string, LabelPoint> = new Map()
  let isPlanned = false

  const plan = () => {
    if (isPlanned) return
    isPlanned = true
    requestAnimationFrame(place)
  }

  function place() {
    isPlanned = false
    const before = points
    const placed = placeEdgeLabels([...routes.values()], boxes)
    for (const { id, points: line, fraction } of routes.values()) {
      // Rather over another label than nowhere.
      const point = placed.get(id) ?? placeEdgeLabel(line, fraction, boxes, [])
      const old = before.get(id)
      if (point) placed.set(id, old && sameJson(old, point) ? old : point)
    }
    points = placed
    for (const [id, listener] of Array.from(listeners)) if (placed.get(id) !== before.get(id)) listener()
  }

  return {
    setBoxes(next: readonly Point[]) {
      boxes = next
      plan()
    },
    /** Saying the same again changes nothing, else drawing and placing would go on for ever. */
    setRoute(route: LabelRoute) {
      if (sameJson(routes.get(route.id), route)) return
      routes.set(route.id, route)
      plan()
    },
    removeRoute(id: string) {
      if (routes.delete(id)) plan()
    },
    pointOf: (id: string) => points.get(id),
    /** Only the label itself follows its place. */
    subscribe(id: string, listener: () => void) {
      listeners.set(id, listener)
      return () => {
        if (listeners.get(id) === listener) listeners.delete(id)
      }
    },
  }
}
