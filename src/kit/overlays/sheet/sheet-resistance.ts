import { rubberBandInverse, rubberBandOffset, rubberBandSlope } from './rubber-band.ts'
import type { SheetConfig } from './sheet-gesture-state.ts'

/** The extent that a sheet shows when it is pulled to this one: past its ends it follows ever less. */
export function resistedExtent(extent: number, config: SheetConfig): number {
  const { largest, smallest, limit, coefficient } = bandOf(config)
  if (extent > largest) return largest + rubberBandOffset(extent - largest, limit, coefficient)
  if (config.dismissible) return Math.max(0, extent)
  return extent < smallest ? smallest - rubberBandOffset(smallest - extent, limit, coefficient) : extent
}

/** The extent to which a sheet must have been pulled to show this one. */
export function unresistedExtent(extent: number, config: SheetConfig): number {
  const { largest, smallest, limit, coefficient } = bandOf(config)
  if (extent > largest) return largest + rubberBandInverse(extent - largest, limit, coefficient)
  if (config.dismissible || extent >= smallest) return extent
  return smallest - rubberBandInverse(smallest - extent, limit, coefficient)
}

/** Which part of the pointer's speed the sheet has at the extent. */
export function releaseScale(extent: number, config: SheetConfig): number {
  const { largest, smallest, limit, coefficient } = bandOf(config)
  const overshoot = Math.max(extent - largest, config.dismissible ? 0 : smallest - extent)
  return rubberBandSlope(rubberBandInverse(overshoot, limit, coefficient), limit, coefficient)
}

export const largestExtent = ({ snapPoints }: SheetConfig): number => snapPoints.at(-1)?.extent ?? 0

const bandOf = (config: SheetConfig) => ({
  largest: largestExtent(config),
  smallest: config.snapPoints[0]?.extent ?? 0,
  limit: config.physics.rubberBandDimension ?? config.dimension,
  coefficient: config.physics.rubberBand,
})
