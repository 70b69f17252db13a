import type { Box } from '../placement/compute-placement.ts'

/** How far from the trigger and the popup the pointer may be. */
const MARGIN_PX = 4

/**
 * Whether the pointer is still on its way from one box to the other: in the area that the first box passes when it
 * turns into the second.
 */
export function isInHoverSafeArea(x: number, y: number, from: Box, to: Box): boolean {
  let first = 0
  let last = 1
  const starts = distancesInside(x, y, from)
  const ends = distancesInside(x, y, to)
  for (const [edge, start] of starts.entries()) {
    const end = ends[edge] ?? 0
    if (start < 0 && end < 0) return false
    const crossing = start / (start - end)
    if (start < 0) first = Math.max(first, crossing)
    if (end < 0) last = Math.min(last, crossing)
  }
  return first <= last
}

/** How far the point lies inside each edge; below 0 it lies outside. */
const distancesInside = (x: number, y: number, box: Box): readonly number[] =>
  [x - box.x, box.x + box.width - x, y - box.y, box.y + box.height - y].map(distance => distance + MARGIN_PX)
