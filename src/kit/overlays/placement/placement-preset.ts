import { afterFirstPaint } from '#kit/core/state/later.ts'
import { resolveAnchor } from './anchor-box.ts'
import { registerRoomProperties } from './room-properties.ts'
import type { PlacementOptions } from './placement-options.ts'
import { positionPopup } from './position-popup.ts'

/** What a popup needs to be placed at an anchor. */
export const placementPreset = {
  position: positionPopup,
  prepare: () => afterFirstPaint(registerRoomProperties),
  anchor: resolveAnchor,
  options: placementOptions,
}
export type PlacementPreset = typeof placementPreset

/** The options that the page gave a popup, beside those of its component. */
function placementOptions(
  given: PlacementOptions,
  { side, align, arrow }: Pick<PlacementOptions, 'side' | 'align' | 'arrow'> = {},
): PlacementOptions {
  return { ...given, side: given.side ?? side, align: given.align ?? align, arrow }
}
