import type { Align, Side } from './compute-placement.ts'

/** Attributes give numbers as text. */
type Pixels = number | string
type ArrowElement = HTMLElement | undefined

export type PlacementOptions = {
  readonly side?: Side
  readonly align?: Align
  /** Between the anchor and the popup. */
  readonly sideOffset?: Pixels
  /** Along the side. */
  readonly alignOffset?: Pixels
  /** What stays free at the edges of the viewport. */
  readonly collisionPadding?: Pixels
  /** What the arrow keeps from the popup's corners. */
  readonly arrowPadding?: Pixels
  readonly arrow?: ArrowElement | (() => ArrowElement)
}
export type PlacementSettings = {
  readonly side: Side
  readonly align: Align
  readonly sideOffset: number
  readonly alignOffset: number
  readonly collisionPadding: number
  readonly arrowPadding: number
  readonly arrow: ArrowElement
}

export function placementSettings(options: PlacementOptions): PlacementSettings {
  const { side = 'bottom', align = 'start', arrow } = options
  const { sideOffset = 4, alignOffset = 0, collisionPadding = 8, arrowPadding = 6 } = options
  return {
    side,
    align,
    sideOffset: Number(sideOffset),
    alignOffset: Number(alignOffset),
    collisionPadding: Number(collisionPadding),
    arrowPadding: Number(arrowPadding),
    arrow: typeof arrow === 'function' ? arrow() : arrow,
  }
}
