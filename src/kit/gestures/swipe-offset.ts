import { rubberBandOffset } from '#kit/overlays/sheet/rubber-band.ts'

/** Where the actions lie, in reading direction. */
export type SwipeSide = 'start' | 'end'

const FLING_PX_PER_MS = 0.3

/** Which way a row slides to show the actions of the side: 1 to the right. */
export const signOf = (side: SwipeSide, rtl: boolean): 1 | -1 => ((side === 'start') === rtl ? -1 : 1)

export const swipedSide = (x: number, rtl: boolean): SwipeSide => (x < 0 === rtl ? 'start' : 'end')

/** How far a row follows the pointer. Where a full swipe is possible, it begins at `fullAt` and nothing holds the row before its end. */
export function swipeTo(x: number, rowWidth: number, actionsWidth: number, fullAt: number | undefined) {
  const limit = fullAt === undefined ? actionsWidth : rowWidth
  const beyond = Math.abs(x) - limit
  return {
    x: beyond > 0 ? Math.sign(x) * (limit + rubberBandOffset(beyond, rowWidth)) : x,
    full: fullAt !== undefined && Math.abs(x) >= fullAt,
  }
}

/** Whether a released row stays open: a fling decides, else how far it is. */
export function opensAfterSwipe(x: number, velocity: number, actionsWidth: number): boolean {
  if (x === 0 || actionsWidth === 0) return false
  if (Math.abs(velocity) >= FLING_PX_PER_MS) return Math.sign(velocity) === Math.sign(x)
  return Math.abs(x) >= actionsWidth / 2
}
