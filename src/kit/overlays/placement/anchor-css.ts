import { type Align, isVertical, oppositeSide, type PhysicalSide, type Size } from './compute-placement.ts'

type AnchorOffsets = {
  readonly sideOffset: number
  readonly alignOffset: number
  readonly collisionPadding: number
}

/** The declarations by which the browser itself keeps a popup beside its anchor, also while the page scrolls. */
export function anchorCss(
  name: string,
  side: PhysicalSide,
  align: Align,
  { sideOffset, alignOffset, collisionPadding }: AnchorOffsets,
  popup: Size,
): Readonly<Record<string, string>> {
  const opposite = oppositeSide(side)
  const [start, end, length] = isVertical(side) ? ['left', 'right', popup.width] : ['top', 'bottom', popup.height]
  const wanted = {
    start: `anchor(${start}) + ${alignOffset}px`,
    center: `anchor(center) - ${length / 2 - alignOffset}px`,
    end: `anchor(${end}) - ${length + alignOffset}px`,
  }[align]
  // Inside the viewport as far as the popup still touches its anchor.
  const lowest = `min(${collisionPadding}px, anchor(${end}))`
  const highest = `max(100% - ${length + collisionPadding}px, anchor(${start}) - ${length}px)`
  return {
    [opposite]: `round(anchor(${side}), 1px)`,
    [side]: 'auto',
    [`margin-${opposite}`]: `${sideOffset}px`,
    [`margin-${side}`]: `${collisionPadding}px`,
    [start]: `round(min(max(${wanted}, ${lowest}), ${highest}), 1px)`,
    'position-anchor': name,
    'position-try-fallbacks': isVertical(side) ? 'flip-y' : 'flip-x',
    'position-visibility': 'always',
  }
}

/** The same properties for a popup that isn't anchored: it lies in the corner of the viewport. */
export const cornerCss = {
  position: 'fixed',
  top: '0px',
  right: 'auto',
  bottom: 'auto',
  left: '0px',
  'margin-top': '0px',
  'margin-right': '0px',
  'margin-bottom': '0px',
  'margin-left': '0px',
  'position-anchor': null,
  'position-try-fallbacks': null,
  'position-visibility': null,
}

let isSupported: boolean | undefined

export const cssAnchorSupported = (): boolean =>
  (isSupported ??=
    typeof CSS !== 'undefined' &&
    CSS.supports('position-anchor: --a') &&
    CSS.supports('position-try-fallbacks: flip-y') &&
    CSS.supports('position-visibility: always'))
