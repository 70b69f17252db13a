import type { Anchor } from './anchor-box.ts'
import { anchorCss, cornerCss, cssAnchorSupported } from './anchor-css.ts'
import { anchorNameOf, holdAnchorName, writeAnchorName } from './anchor-name.ts'
import { type Box, physicalAlign, physicalSide, type Placement } from './compute-placement.ts'
import type { ElementWriter } from './element-writer.ts'
import { type MeasuredPopup, measurePopup, placeMeasured, type Spot } from './measured-popup.ts'

/** Rounding puts a popup up to this far from where it was computed. */
const TOLERANCE_PX = 1

type AnchorElement = HTMLElement | SVGElement
export type PlacedPopup = {
  readonly popup: MeasuredPopup
  readonly placement: Placement
  /** The browser hasn't followed the anchor's last move yet. */
  readonly isBehind: boolean
}

/** Whether the browser can keep the popup beside the anchor. It doesn't do so smoothly for one that is animated. */
export const canAnchorByCss = (
  anchor: Anchor,
  element: HTMLElement,
  popup: MeasuredPopup,
  spot: Spot,
): anchor is AnchorElement =>
  (anchor instanceof HTMLElement || anchor instanceof SVGElement) &&
  cssAnchorSupported() &&
  !popup.isAnimated &&
  anchor.getRootNode() === element.getRootNode() &&
  (spot.anchor.width > 0 || spot.anchor.height > 0) &&
  isWholePage(spot.viewport)

/** Whether the person hasn't zoomed into a part of the page: anchoring knows nothing of that. */
export function isWholePage({ x, y, width, height }: Box): boolean {
  const { clientWidth, clientHeight } = document.documentElement
  return x === 0 && y === 0 && Math.abs(width - clientWidth) <= 1 && Math.abs(height - clientHeight) <= 1
}

/** Lets the browser itself keep a popup beside its anchor, so that it never lags behind a scroll. */
export class CssAnchoring {
  readonly anchor: AnchorElement
  readonly #writer: ElementWriter
  readonly #release: () => void
  #left = 0
  #top = 0

  constructor(anchor: AnchorElement, writer: ElementWriter) {
    this.anchor = anchor
    this.#writer = writer
    this.#release = holdAnchorName(anchor)
  }

  /** Gives nothing when the browser puts the popup elsewhere than it belongs, now and by the anchor's last place. */
  place({ size, rtl }: MeasuredPopup, spot: Spot, lastAnchor: Box | undefined): PlacedPopup | undefined {
    const { settings } = spot
    const side = physicalSide(settings.side, rtl)
    const align = physicalAlign(settings.align, side, rtl)
    writeAnchorName(this.anchor)
    this.#writer.setStyles({ ...cornerCss, ...anchorCss(anchorNameOf(this.anchor), side, align, settings, size) })
    const popup = measurePopup(this.#writer.element)
    const placement = placeMeasured(popup, spot)
    const isBehind = !isAt(popup, placement)
    if (isBehind && !(lastAnchor && isAt(popup, placeMeasured(popup, { ...spot, anchor: lastAnchor }))))
      return undefined
    this.#left = popup.left
    this.#top = popup.top
    return { popup, placement, isBehind }
  }

  /** Leaves the popup where the browser last kept it. */
  end() {
    this.#release()
    this.#writer.setStyles({ ...cornerCss, left: `${this.#left}px`, top: `${this.#top}px` })
  }
}

const isAt = ({ origin }: MeasuredPopup, { x, y }: Placement) =>
  Math.abs(origin.x - x) <= TOLERANCE_PX && Math.abs(origin.y - y) <= TOLERANCE_PX
