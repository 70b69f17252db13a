import { type Anchor, boxOfAnchor, viewportBox } from './anchor-box.ts'
import { cornerCss } from './anchor-css.ts'
import type { Box } from './compute-placement.ts'
import { canAnchorByCss, CssAnchoring, isWholePage, type PlacedPopup } from './css-anchoring.ts'
import { describePlacement } from './describe-placement.ts'
import { ElementWriter } from './element-writer.ts'
import { type MeasuredPopup, measurePopup, placeMeasured, type Spot } from './measured-popup.ts'
import type { PlacementSettings } from './placement-options.ts'

type LastPlacement = {
  /** What it was made from, as text: without and with the sizes of the popup and its arrow. */
  readonly spot: string
  readonly geometry: string
  readonly anchor: Box
  readonly inside: boolean
  readonly room: number
}

/** Puts one open popup where it belongs: by the browser's own anchoring where that works, else by measuring. */
export class PopupPlacer {
  readonly #popup: HTMLElement
  readonly #onAnchorHidden: () => void
  readonly #writer: ElementWriter
  #arrow: ElementWriter | undefined
  #last: LastPlacement | undefined
  #isAnchorShown = false
  #css: CssAnchoring | undefined
  #hasTriedCss = false

  constructor(popup: HTMLElement, onAnchorHidden: () => void) {
    this.#popup = popup
    this.#onAnchorHidden = onAnchorHidden
    this.#writer = new ElementWriter(popup)
    this.#writer.setStyles(cornerCss)
  }

  /** Places the popup unless everything is as it was; gives whether it did. */
  place(anchor: Anchor, settings: PlacementSettings): boolean {
    const box = boxOfAnchor(anchor)
    if (!box) {
      this.#loseAnchor(anchor)
      return false
    }
    this.#isAnchorShown = true
    const viewport = viewportBox()
    if (this.#css && (this.#css.anchor !== anchor || !isWholePage(viewport))) this.#endCss()

    const { side, align, sideOffset, alignOffset, collisionPadding, arrow, arrowPadding } = settings
    const { offsetWidth, offsetHeight } = this.#popup
    const boxes = [box, viewport].flatMap(({ x, y, width, height }) => [x, y, width, height])
    const spot = [...boxes, side, align, sideOffset, alignOffset, collisionPadding].join()
    const geometry = [spot, offsetWidth, offsetHeight, arrow?.offsetWidth, arrow?.offsetHeight, arrowPadding].join()
    if (geometry === this.#last?.geometry && arrow === this.#arrow?.element) return false
    if (arrow !== this.#arrow?.element) this.#arrow = arrow && new ElementWriter(arrow)

    const inside = spot === this.#last?.spot && this.#last.inside
    const { popup, placement, isBehind } = this.#move(anchor, {
      anchor: box,
      viewport,
      settings,
      inside,
      lastRoom: this.#last?.room,
    })
    describePlacement({ popup, placement, anchor: box, arrowPadding }, this.#writer, this.#arrow)
    if (!this.#last && popup.flies) finishMoves(this.#popup)
    this.#last = {
      spot,
      geometry: isBehind ? '' : geometry,
      anchor: box,
      inside: placement.inside,
      room: placement.available.height,
    }
    return true
  }

  /** The next placement counts as the first one, except that the browser's anchoring isn't tried again. */
  forget() {
    this.#writer.forget()
    this.#arrow = undefined
    this.#last = undefined
  }

  stop() {
    this.#endCss()
  }

  #move(anchor: Anchor, spot: Spot): PlacedPopup {
    const popup = measurePopup(this.#popup)
    if (!this.#hasTriedCss && canAnchorByCss(anchor, this.#popup, popup, spot)) {
      this.#css = new CssAnchoring(anchor, this.#writer)
    }
    this.#hasTriedCss = true
    if (!this.#css) return this.#moveTo(spot, popup)
    const placed = this.#css.place(popup, spot, this.#last?.anchor)
    if (placed) return placed
    this.#endCss()
    return this.#moveTo(spot, measurePopup(this.#popup))
  }

  #moveTo(spot: Spot, popup: MeasuredPopup): PlacedPopup {
    const placement = placeMeasured(popup, spot)
    const { x, y, scale } = popup.origin
    this.#writer.setStyles({
      left: `${toDevicePixels(popup.left + (placement.x - x) / scale.x)}px`,
      top: `${toDevicePixels(popup.top + (placement.y - y) / scale.y)}px`,
    })
    return { popup, placement, isBehind: false }
  }

  #endCss() {
    this.#css?.end()
    this.#css = undefined
  }

  /** An anchor that is hidden takes its popup along; one that was removed leaves it where it is. */
  #loseAnchor(anchor: Anchor) {
    this.#endCss()
    const isHidden = this.#isAnchorShown && anchor instanceof Element && anchor.isConnected
    this.#isAnchorShown = false
    if (isHidden) this.#onAnchorHidden()
  }
}

const toDevicePixels = (length: number) => Math.round(length * devicePixelRatio) / devicePixelRatio

function finishMoves(popup: HTMLElement) {
  for (const animation of popup.getAnimations()) {
    if (animation instanceof CSSTransition && animation.transitionProperty in cornerCss) animation.finish()
  }
}
