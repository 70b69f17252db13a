/** Where an item lies in its list's scrolled content, in the list's own pixels. */
export type ItemRect = {
  readonly left: number
  readonly top: number
  readonly width: number
  readonly height: number
  /** How far the item's end is from that of the content. */
  readonly right: number
  readonly bottom: number
}
type Offset = { readonly left: number; readonly top: number }
type Size = { readonly width: number; readonly height: number }

/** The way from one item to the next, as the list runs. */
export type ActivationDirection = 'left' | 'right' | 'up' | 'down' | 'none'

export function activationDirection(
  previous: Offset | undefined,
  next: Offset | undefined,
  isVertical: boolean,
): ActivationDirection {
  if (!previous || !next) return 'none'
  const side = isVertical ? 'top' : 'left'
  const distance = next[side] - previous[side]
  if (distance === 0) return 'none'
  if (isVertical) return distance > 0 ? 'down' : 'up'
  return distance > 0 ? 'right' : 'left'
}

/** Isn't changed by a scaled ancestor, such as a popup that opens. */
export function itemRectWithin(item: HTMLElement, list: HTMLElement): ItemRect {
  const itemOffset = pageOffset(item)
  const listOffset = pageOffset(list)
  const left = itemOffset.left - listOffset.left - list.clientLeft
  const top = itemOffset.top - listOffset.top - list.clientTop
  const { width, height } = layoutSize(item)
  const content = scrollableSize(list)
  return { left, top, width, height, right: content.width - left - width, bottom: content.height - top - height }
}

function pageOffset(element: HTMLElement): Offset {
  let left = 0
  let top = 0
  for (let inner: HTMLElement | null = element; inner;) {
    const outer: Element | null = inner.offsetParent
    const parent: HTMLElement | null = outer instanceof HTMLElement ? outer : null
    const offset = parent ? offsetWithin(inner, parent) : { left: inner.offsetLeft, top: inner.offsetTop }
    left += offset.left
    top += offset.top
    inner = parent
  }
  return { left, top }
}

/** The offset in the element's offset parent, exact where the browser's own is rounded. */
function offsetWithin(element: HTMLElement, parent: HTMLElement): Offset {
  const rounded = { left: element.offsetLeft + parent.clientLeft, top: element.offsetTop + parent.clientTop }
  if (parent === element.ownerDocument.body || isMovedWithin(element, parent)) return rounded
  const inner = element.getBoundingClientRect()
  const outer = parent.getBoundingClientRect()
  const { width, height } = layoutSize(parent)
  const left = (inner.left - outer.left) * (width / outer.width) + parent.scrollLeft
  const top = (inner.top - outer.top) * (height / outer.height) + parent.scrollTop
  return {
    left: Math.abs(left - rounded.left) <= 1 ? left : rounded.left,
    top: Math.abs(top - rounded.top) <= 1 ? top : rounded.top,
  }
}

/** Whether the element is drawn elsewhere than where the layout puts it. */
function isMovedWithin(element: HTMLElement, parent: HTMLElement): boolean {
  for (let inner: HTMLElement | null = element; inner && inner !== parent; inner = inner.parentElement) {
    if (inner !== element && (inner.scrollLeft !== 0 || inner.scrollTop !== 0)) return true
    const { transform, translate, scale, rotate } = getComputedStyle(inner)
    if ([transform, translate, scale, rotate].some(value => value !== 'none')) return true
  }
  return false
}

function layoutSize(element: HTMLElement): Size {
  const style = getComputedStyle(element)
  const isWhole = style.boxSizing === 'border-box'
  const width = parseFloat(style.width) + (isWhole ? 0 : edges(style, 'Left', 'Right'))
  const height = parseFloat(style.height) + (isWhole ? 0 : edges(style, 'Top', 'Bottom'))
  return {
    width: Number.isFinite(width) ? width : element.offsetWidth,
    height: Number.isFinite(height) ? height : element.offsetHeight,
  }
}

type Side = 'Left' | 'Right' | 'Top' | 'Bottom'

const edges = (style: CSSStyleDeclaration, ...sides: readonly Side[]) =>
  sides.reduce((sum, side) => sum + parseFloat(style[`padding${side}`]) + parseFloat(style[`border${side}Width`]), 0)

function scrollableSize(container: HTMLElement): Size {
  const { borderLeftWidth, borderRightWidth, borderTopWidth, borderBottomWidth } = getComputedStyle(container)
  const { width, height } = layoutSize(container)
  const { scrollWidth, clientWidth, offsetWidth, scrollHeight, clientHeight, offsetHeight } = container
  return {
    width: scrollableLength(width, parseFloat(borderLeftWidth) + parseFloat(borderRightWidth), {
      scroll: scrollWidth,
      client: clientWidth,
      offset: offsetWidth,
    }),
    height: scrollableLength(height, parseFloat(borderTopWidth) + parseFloat(borderBottomWidth), {
      scroll: scrollHeight,
      client: clientHeight,
      offset: offsetHeight,
    }),
  }
}

type Lengths = { readonly scroll: number; readonly client: number; readonly offset: number }

/** Exact as long as nothing overflows. What is left besides borders and content is the scrollbar. */
function scrollableLength(layout: number, borders: number, { scroll, client, offset }: Lengths): number {
  if (scroll > client) return scroll
  const inner = layout - borders
  if (Math.abs(inner - client) < 1) return inner
  return inner - Math.max(0, offset - client - Math.round(borders))
}
