import {
  axesOf,
  type Box,
  computePlacement,
  physicalSide,
  type Placement,
  type PlacementRequest,
  type Size,
} from './compute-placement.ts'
import type { PlacementSettings } from './placement-options.ts'
import { layoutSize, transformedBox, type TransformedBox } from './transformed-box.ts'

/** What a placement needs to know of the popup, read at once before anything is written. */
export type MeasuredPopup = {
  /** Without transforms. */
  readonly size: Size
  /** The part inside the borders. */
  readonly client: Box
  /** Where the popup is now. */
  readonly origin: TransformedBox
  /** The `left` and `top` that bring it there, with their margins. */
  readonly left: number
  readonly top: number
  readonly rtl: boolean
  /** How much of its height is scrolled out of sight. */
  readonly scrolled: number
  readonly isAnimated: boolean
  /** A transition of the page would let it fly to its place. */
  readonly flies: boolean
}

/** Where a popup shall be. */
export type Spot = {
  readonly anchor: Box
  readonly viewport: Box
  readonly settings: PlacementSettings
  /** The popup overlapped its anchor here before. */
  readonly inside: boolean
  /** The height that the popup was left here before. */
  readonly lastRoom: number | undefined
}

/** Some of the durations isn't zero. */
const LASTING = /[1-9]/
const SCROLLING = /auto|scroll/

export function measurePopup(popup: HTMLElement): MeasuredPopup {
  const style = getComputedStyle(popup)
  const size = layoutSize(popup, style)
  const isTransitioned = LASTING.test(style.transitionDuration)
  return {
    size,
    client: { x: popup.clientLeft, y: popup.clientTop, width: popup.clientWidth, height: popup.clientHeight },
    origin: transformedBox(popup.getBoundingClientRect(), size, style),
    left: parseFloat(style.left) + parseFloat(style.marginLeft),
    top: parseFloat(style.top) + parseFloat(style.marginTop),
    rtl: style.direction === 'rtl',
    scrolled: SCROLLING.test(style.overflowY) ? popup.scrollHeight - popup.clientHeight : 0,
    isAnimated: isTransitioned || LASTING.test(style.animationDuration),
    flies: isTransitioned && /all|left|top|inset|margin/.test(style.transitionProperty),
  }
}

/** The offsets are in the popup's own pixels. */
export function placeMeasured(
  popup: MeasuredPopup,
  { anchor, viewport, settings, inside, lastRoom = Infinity }: Spot,
): Placement {
  const { size, rtl } = popup
  const { scale } = popup.origin
  const { main, cross } = axesOf(physicalSide(settings.side, rtl))
  const height = size.height * scale.y
  const request: PlacementRequest = {
    ...settings,
    sideOffset: settings.sideOffset * scale[main.start],
    alignOffset: settings.alignOffset * scale[cross.start],
    inside,
    rtl,
    // A popup with a height of its own scrolls on either side.
    cut: height > lastRoom - 1 ? popup.scrolled * scale.y : 0,
  }
  return computePlacement(anchor, { width: size.width * scale.x, height }, viewport, request)
}
