import type { Axis, PointerHandle } from './handle-pointer.ts'

/** A handle can be thinner than what a mouse or a finger hits with ease. */
const MIN_WIDTH = { fine: 10, coarse: 24 }

export type PointerPlace = { readonly x: number; readonly y: number; readonly isCoarse: boolean }

/** The handles at the place that nothing covers; where a row meets a column, both. */
export function hitHandles(handles: Iterable<PointerHandle>, { x, y, isCoarse }: PointerPlace): PointerHandle[] {
  const reach = (isCoarse ? MIN_WIDTH.coarse : MIN_WIDTH.fine) / 2
  return [...handles].filter(handle => {
    const axis = handle.axis()
    if (!axis) return false
    const box = handle.element.getBoundingClientRect()
    const isNear =
      isWithin(x, box.left, box.right, reach, axis === 'x') && isWithin(y, box.top, box.bottom, reach, axis === 'y')
    return isNear && !isCovered(handle, box, axis, { x, y })
  })
}

/** Across the handle its own width counts in, so that a broad one isn't hit beside it; along it the ends reach out. */
function isWithin(position: number, start: number, end: number, reach: number, isAcross: boolean): boolean {
  const margin = isAcross ? Math.max(0, reach - (end - start) / 2) : reach
  return position >= start - margin && position <= end + margin
}

/** Whether a popup, say, lies over the part of the handle that is nearest. */
function isCovered(
  { element, root }: PointerHandle,
  { left, right, top, bottom, width, height }: DOMRect,
  axis: Axis,
  { x, y }: { readonly x: number; readonly y: number },
): boolean {
  const inside = (position: number, start: number, end: number) => Math.max(start + 1, Math.min(position, end - 1))
  const [nearX, nearY] =
    axis === 'x' ? [(left + right) / 2, inside(y, top, bottom)] : [inside(x, left, right), (top + bottom) / 2]
  const shown = element.ownerDocument.elementFromPoint(nearX, nearY)
  if (!shown || element.contains(shown)) return false
  if (Math.min(width, height) >= 1) return true
  // A handle without any width shows nowhere itself; then only what lies over the whole page covers it.
  const layer = shown.closest(':popover-open, :modal')
  return !root()?.contains(shown) || (layer !== null && !layer.contains(element))
}
