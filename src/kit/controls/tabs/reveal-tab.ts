import { scrollOffsetToShow } from '#kit/behaviours/scroll-into-view.ts'
import { isRtl } from '#kit/core/input/page.ts'
import { itemRectWithin } from './item-geometry.ts'

/** Scrolls a list of tabs just enough to show the whole tab. */
export function revealTab(list: HTMLElement, tab: HTMLElement) {
  const { scrollWidth, clientWidth, scrollHeight, clientHeight } = list
  if (scrollWidth <= clientWidth && scrollHeight <= clientHeight) return
  const { left, top, width, height } = itemRectWithin(tab, list)
  // From right to left, the scroll offsets count down from 0, and the list starts at its right edge.
  const isMirrored = isRtl(list)
  const start = isMirrored ? clientWidth - left - width : left
  const across = scrollOffsetToShow(Math.abs(list.scrollLeft), clientWidth, start, width)
  list.scrollTo({
    left: isMirrored ? -across : across,
    top: scrollOffsetToShow(list.scrollTop, clientHeight, top, height),
  })
}
