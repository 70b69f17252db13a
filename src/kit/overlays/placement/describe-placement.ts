import { axesOf, type Box, clampBetween, physicalAlign, type Placement } from './compute-placement.ts'
import type { ElementWriter } from './element-writer.ts'
import type { MeasuredPopup } from './measured-popup.ts'

type Described = {
  readonly popup: MeasuredPopup
  readonly placement: Placement
  /** In the viewport. */
  readonly anchor: Box
  readonly arrowPadding: number
}

/** Tells styles where the popup is, in the popup's own pixels, and points the arrow at the anchor. */
export function describePlacement(described: Described, writer: ElementWriter, arrow: ElementWriter | undefined) {
  const { popup, placement, arrowPadding } = described
  const { side, align, available } = placement
  const { size, client, rtl } = popup
  const { scale } = popup.origin
  const { main, cross } = axesOf(side)
  const anchor = anchorInside(described)
  const center = anchor[cross.start] + anchor[cross.length] / 2 - client[cross.start]
  if (arrow) placeArrow(arrow, placement, center, size[cross.length], arrowPadding)

  const origin = { x: 0, y: 0 }
  const part = { start: 0, center: 0.5, end: 1 }[physicalAlign(align, side, rtl)]
  origin[cross.start] = anchor[cross.start] + anchor[cross.length] * part
  origin[main.start] = side === 'top' || side === 'left' ? size[main.length] : 0
  const arrowOffset = clampBetween(center, arrowPadding, client[cross.length] - arrowPadding)
  writer.setAttributes({ 'data-side': side, 'data-align': align })
  writer.setStyles({
    '--available-width': `${available.width / scale.x}px`,
    '--available-height': `${available.height / scale.y}px`,
    '--anchor-width': `${anchor.width}px`,
    '--anchor-height': `${anchor.height}px`,
    '--transform-origin': `${Math.round(origin.x)}px ${Math.round(origin.y)}px`,
    '--arrow-offset': `${Math.round(arrowOffset)}px`,
  })
}

function anchorInside({ anchor, placement, popup }: Described): Box {
  const { scale } = popup.origin
  return {
    x: (anchor.x - placement.x) / scale.x,
    y: (anchor.y - placement.y) / scale.y,
    width: anchor.width / scale.x,
    height: anchor.height / scale.y,
  }
}

/** As near to the anchor's centre as the popup's corners allow. */
function placeArrow(arrow: ElementWriter, { side, align }: Placement, center: number, length: number, padding: number) {
  const { start, length: dimension } = axesOf(side).cross
  const own = { width: arrow.element.offsetWidth, height: arrow.element.offsetHeight }[dimension]
  const wanted = center - own / 2
  const offset = clampBetween(wanted, padding, length - own - padding)
  const isClamped = Math.abs(offset - wanted) > 0.5
  const position = `${Math.round(offset)}px`
  arrow.setAttributes({ 'data-side': side, 'data-align': align, 'data-arrow-clamped': isClamped ? '' : null })
  arrow.setStyles({ position: 'absolute', left: null, top: null, [start === 'x' ? 'left' : 'top']: position })
}
