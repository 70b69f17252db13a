import type { ContentScroll } from './sheet-gesture-state.ts'
import { growsToEdge, isVertical, type SheetSide } from './sheet-side.ts'

/** The nearest element around the target, up to the sheet, that scrolls along the way of the sheet. */
export function findScrollArea(target: EventTarget | null, sheet: HTMLElement, side: SheetSide) {
  let element = target instanceof Element ? target : null
  for (; element && sheet.contains(element); element = element.parentElement) {
    if (element instanceof HTMLElement && scrolls(element, side)) return element
  }
  return undefined
}

export function contentScrollOf(area: HTMLElement, side: SheetSide): ContentScroll {
  const range = rangeOf(area, side)
  // Content that starts at the right edge counts its scroll position down from 0.
  const isMirrored = !isVertical(side) && getComputedStyle(area).direction === 'rtl'
  const offset = isVertical(side) ? area.scrollTop : area.scrollLeft + (isMirrored ? range : 0)
  const position = growsToEdge(side) ? offset : range - offset
  return { atStart: position <= 0.5, atEnd: position >= range - 1 }
}

/** Scrolls away from the start; gives how far that was possible. */
export function scrollAreaBy(area: HTMLElement, side: SheetSide, delta: number): number {
  const property = isVertical(side) ? 'scrollTop' : 'scrollLeft'
  const sign = growsToEdge(side) ? 1 : -1
  const before = area[property]
  area[property] += sign * delta
  return sign * (area[property] - before)
}

function scrolls(element: HTMLElement, side: SheetSide): boolean {
  if (rangeOf(element, side) <= 1) return false
  const { overflowX, overflowY } = getComputedStyle(element)
  return /auto|scroll/.test(isVertical(side) ? overflowY : overflowX)
}

const rangeOf = ({ scrollHeight, clientHeight, scrollWidth, clientWidth }: HTMLElement, side: SheetSide) =>
  isVertical(side) ? scrollHeight - clientHeight : scrollWidth - clientWidth
