type Point = { readonly x: number; readonly y: number }

/** A pointer that rests on another item for so long means that one. */
const REST_MS = 300
/** How far above and below the submenu the pointer may aim. */
const MARGIN_PX = 8
/** A hand isn't steady. */
const BACK_PX = 1

/** Tells whether the pointer, having left an item, is on its way to the submenu of that item. */
export function createSubmenuIntent() {
  let aim: { readonly start: Point; readonly last: Point; readonly target: Element } | undefined
  let timer: ReturnType<typeof setTimeout> | undefined
  const stop = () => {
    clearTimeout(timer)
    aim = undefined
  }
  return {
    start: (point: Point, target: Element) => {
      stop()
      aim = { start: point, last: point, target }
    },
    stop,
    /** Calls the function if the pointer then rests where it is. */
    contains: (point: Point, onRest: () => void): boolean => {
      if (!aim) return false
      const { start, last, target } = aim
      aim = { start, last: point, target }
      clearTimeout(timer)
      if (!isOnItsWay(start, last, point, target.getBoundingClientRect())) return false
      timer = setTimeout(() => {
        stop()
        onRest()
      }, REST_MS)
      return true
    },
  }
}

type Edges = Pick<DOMRect, 'left' | 'right' | 'top' | 'bottom'>

/** Whether the pointer lies between where it started and the near side of the box, and doesn't move away from that. */
export function isOnItsWay(start: Point, last: Point, point: Point, { left, right, top, bottom }: Edges): boolean {
  const x = left >= start.x ? left : right
  const isTurningBack = Math.abs(x - point.x) > Math.abs(x - last.x) + BACK_PX
  return !isTurningBack && pointInTriangle(point, [start, { x, y: top - MARGIN_PX }, { x, y: bottom + MARGIN_PX }])
}

/** The edges belong to the triangle. */
function pointInTriangle(point: Point, [a, b, c]: readonly [Point, Point, Point]): boolean {
  const sides = [sideOf(point, a, b), sideOf(point, b, c), sideOf(point, c, a)]
  return sides.every(side => side >= 0) || sides.every(side => side <= 0)
}

/** On which side of the line from one point to the other it lies; 0 is on the line. */
const sideOf = (point: Point, from: Point, to: Point) =>
  (to.x - from.x) * (point.y - from.y) - (to.y - from.y) * (point.x - from.x)
