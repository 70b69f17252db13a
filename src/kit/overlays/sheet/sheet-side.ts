/** The edge of the window that a sheet comes from. */
export type SheetSide = 'top' | 'bottom' | 'left' | 'right'

/** How far beyond its edge a closed sheet lies, so that nothing of its shadow is seen. */
const BEYOND_BOTTOM_PX = 120
const BEYOND_OTHERS_PX = 32

/** The logical sides follow the direction of the text. */
export type SheetSideName = SheetSide | 'start' | 'inline-start' | 'end' | 'inline-end'

export function resolveSide(name: SheetSideName, isRtl: boolean): SheetSide {
  if (name === 'start' || name === 'inline-start') return isRtl ? 'right' : 'left'
  if (name === 'end' || name === 'inline-end') return isRtl ? 'left' : 'right'
  return name
}

export const isVertical = (side: SheetSide): boolean => side === 'top' || side === 'bottom'

/** Whether coordinates grow towards the edge. */
export const growsToEdge = (side: SheetSide): boolean => side === 'bottom' || side === 'right'

export const closedExtent = (side: SheetSide): number => (side === 'bottom' ? -BEYOND_BOTTOM_PX : -BEYOND_OTHERS_PX)

/** The pointer's place along the way of the sheet, growing towards the edge, and across it. */
export function pointAlong(
  side: SheetSide,
  { clientX, clientY }: { readonly clientX: number; readonly clientY: number },
) {
  const [x, along] = isVertical(side) ? [clientX, clientY] : [clientY, clientX]
  return { x, y: growsToEdge(side) ? along : -along }
}

/** The `translate` that moves a sheet so far towards its edge. */
export function translateBy(side: SheetSide, distance: number): string {
  const offset = `${Math.round((growsToEdge(side) ? distance : -distance) * 100) / 100}px`
  return isVertical(side) ? `0 ${offset}` : `${offset} 0`
}
