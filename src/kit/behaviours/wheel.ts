import { clamp } from './numbers/step-grid.ts'

/** What browsers count as one line of a wheel. */
const LINE_PX = 16
/** Touchpads report pinches as a wheel with Control: small steps, which a real wheel must not turn into leaps. */
const MAX_ZOOM_PX = 50
const ZOOM_PER_PX = 0.01

/** How many pixels one unit of the wheel's deltas is, where a page is so long. */
export const wheelUnit = ({ deltaMode }: WheelEvent, page: number): number => [1, LINE_PX, page][deltaMode] ?? 1

/** How many times as large the wheel makes what it zooms. */
export function wheelZoom(event: WheelEvent, page: number): number {
  const distance = clamp(event.deltaY * wheelUnit(event, page), -MAX_ZOOM_PX, MAX_ZOOM_PX)
  return Math.exp(-distance * ZOOM_PER_PX)
}
