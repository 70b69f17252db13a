import { type Anchor, resolveAnchor } from '#kit/overlays/placement/anchor-box.ts'
import type { PlacementOptions } from '#kit/overlays/placement/placement-options.ts'

/** What the list keeps from the edges of the viewport while it lies over its trigger. */
const EDGE_PX = 8

export type SelectContentProps = PlacementOptions & {
  readonly anchor?: string | HTMLElement | null
  /** The selected item lies over the trigger where there is room. */
  readonly alignItemWithTrigger?: boolean
}
type Setup = {
  readonly trigger: () => HTMLElement | undefined
  readonly selectedItem: () => HTMLElement | undefined
  readonly isByTouch: () => boolean
  readonly arrow: () => HTMLElement | undefined
}

/** Says where the popup of a select belongs. */
export function createSelectPlacement({ trigger, selectedItem, isByTouch, arrow }: Setup) {
  /** From the top of the list to the middle of the selected item, as the list was opened. */
  let offset: number | undefined

  const alignedAnchor = (content: HTMLElement): Anchor | undefined => {
    const item = selectedItem()
    const anchor = trigger()
    if (!item || !anchor || isByTouch()) return undefined
    const list = content.getBoundingClientRect()
    offset ??= middleOf(item.getBoundingClientRect()) - list.top
    const box = anchor.getBoundingClientRect()
    const top = middleOf(box) - offset
    const hasRoom = top >= EDGE_PX && top + list.height <= document.documentElement.clientHeight - EDGE_PX
    return hasRoom ? { x: box.left, y: top, width: box.width, height: 0 } : undefined
  }
  const own = (content: HTMLElement, { anchor, alignItemWithTrigger }: SelectContentProps) =>
    !anchor && alignItemWithTrigger ? alignedAnchor(content) : undefined

  return {
    anchor: (content: HTMLElement, props: SelectContentProps): Anchor | undefined =>
      own(content, props) ?? resolveAnchor(content, props.anchor, trigger()),
    options: (content: HTMLElement, props: SelectContentProps): PlacementOptions => {
      const { side, align, sideOffset, alignOffset, collisionPadding, arrowPadding } = props
      const shared = { collisionPadding, arrowPadding, arrow: arrow() }
      return own(content, props)
        ? { ...shared, side: 'bottom', align: 'start', sideOffset: 0, alignOffset }
        : { ...shared, side, align, sideOffset, alignOffset }
    },
    reset: () => {
      offset = undefined
    },
  }
}

const middleOf = ({ top, height }: DOMRect) => top + height / 2
