export type Axis = 'x' | 'y'
export type AxisMetrics = {
  /** How far the content is scrolled from its start edge. */
  readonly position: number
  /** The length that shows, and that of the content. */
  readonly client: number
  readonly scroll: number
}
export type Thumb = { readonly size: number; readonly offset: number }

export const NO_METRICS: AxisMetrics = { position: 0, client: 0, scroll: 0 }
const MIN_THUMB_PX = 16
/** Pages overlap a little, so that the eye finds its line again. */
const PAGE = 0.875

export const clamp = (value: number, max: number): number => Math.max(0, Math.min(value, max))

export const overflowOf = ({ client, scroll }: AxisMetrics): number => Math.max(0, scroll - client)
export const pageOf = ({ client }: AxisMetrics): number => Math.max(1, Math.round(client * PAGE))

export function edgesOf(metrics: AxisMetrics) {
  const overflow = overflowOf(metrics)
  const overflows = overflow >= 1
  const position = overflows ? clamp(metrics.position, overflow) : 0
  const after = overflows ? overflow - position : 0
  return {
    overflows,
    before: position,
    after,
    atStart: position < 1,
    atEnd: after < 1,
    progress: overflows ? position / overflow : 0,
  }
}

export function thumbOf(metrics: AxisMetrics, track: number): Thumb {
  if (track === 0 || metrics.scroll === 0) return { size: 0, offset: 0 }
  const size = Math.min(track, Math.max(MIN_THUMB_PX, (track * metrics.client) / metrics.scroll))
  const overflow = overflowOf(metrics)
  return { size, offset: overflow === 0 ? 0 : ((track - size) * clamp(metrics.position, overflow)) / overflow }
}

/** The scroll position once the thumb has been moved by the distance. */
export function positionAfterDrag(metrics: AxisMetrics, track: number, distance: number): number {
  const overflow = overflowOf(metrics)
  const room = track - thumbOf(metrics, track).size
  return room <= 0 ? metrics.position : clamp(metrics.position + (distance / room) * overflow, overflow)
}

/** The scroll position that puts the thumb's middle at the point of the track. */
export function positionAtPoint(metrics: AxisMetrics, track: number, point: number): number {
  const { size } = thumbOf(metrics, track)
  const room = track - size
  return room <= 0 ? 0 : clamp((point - size / 2) / room, 1) * overflowOf(metrics)
}

/** Whether the point of the track lies before the thumb (-1), on it or after it (1). */
export function sideOfThumb({ size, offset }: Thumb, point: number): -1 | 0 | 1 {
  if (point < offset) return -1
  return point > offset + size ? 1 : 0
}
