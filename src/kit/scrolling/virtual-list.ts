import { shallowEqual } from '#kit/core/state/equality.ts'
import { createListeners } from '#src/lib/listeners.ts'
import { createHeldRows } from './held-rows.ts'
import { createItemOffsets, type ItemKey } from './item-offsets.ts'
import { placesOf, rowThatStays } from './kept-place.ts'
import { createRowCopies } from './row-copies.ts'
import { createRowElements, type RowSize } from './row-elements.ts'
import { NO_ROWS, rowsToShow } from './rows-to-show.ts'
import { createScrollShift } from './scroll-shift.ts'
import { type ScrollAlign, scrollTarget } from './scroll-target.ts'

export type VirtualItem = {
  readonly index: number
  readonly key: ItemKey
  /** Where the item starts in the list. */
  readonly start: number
  readonly size: number
  /** The browser's search has found something in it. */
  readonly found?: true
}
export type VirtualListOptions = {
  readonly count: () => number
  /** What identifies an item wherever it moves; its index when there is nothing. */
  readonly key?: (index: number) => ItemKey | null | undefined
  /** The size that counts until the item is measured. */
  readonly estimate: (index: number) => number
  /** The space before the first item. */
  readonly scrollMargin?: number
  /** How many items are rendered beyond each edge of what shows. */
  readonly overscan?: number
  /** Items that are rendered wherever the list is scrolled to. */
  readonly keep?: () => readonly number[]
  /** Called once for each count when what shows comes near the end. */
  readonly onEnd?: () => void
  readonly endThreshold?: number
  /** The texts of an item that the browser's search may find. */
  readonly findable?: (index: number) => string | readonly string[] | null | undefined
  readonly horizontal?: boolean
}
export type VirtualList = ReturnType<typeof createVirtualList>

/**
 * Decides which rows of a long list are on the page, and keeps what is read in its place. The page draws them, gives each
 * to `measure`, and calls `measureDrawn` when all are there, and `refresh` when there are others. It must read `items`
 * through `useSyncExternalStore`: rows that come any later leave a gap while somebody scrolls.
 */
export function createVirtualList(options: VirtualListOptions) {
  const { count, scrollMargin = 0, overscan = 4, endThreshold = 10, horizontal = false, keep, onEnd } = options
  const key = (index: number) => options.key?.(index) ?? String(index)
  const offsets = createItemOffsets({ count, key, estimate: options.estimate })
  const listeners = createListeners()
  let scroller: HTMLElement | undefined
  let shown = NO_ROWS
  let isTold = true
  /** What is in view, from the start of the first row. */
  let view = { start: 0, size: 0 }
  let isUpwards = false
  /** The row below those that came in last. What changes in it with them, such as a heading, is at its top. */
  let joined: number | undefined
  /** The count at which `onEnd` was called. */
  let endCount: number | undefined

  const rows = createRowElements(sizes => measure(sizes))
  const held = createHeldRows({ items: () => shown.items, indexAt: rows.indexAt, onChange: () => update() })
  const copies = createRowCopies({
    count,
    key,
    pieces: index => [(index < count() && options.findable?.(index)) || ''].flat(),
    horizontal: () => horizontal,
    scroller: () => scroller,
    items: () => shown.items,
    range: () => shown.range,
    elements: rows.byIndex,
    place: index => ({ start: offsets.startOf(index) - view.start, size: offsets.sizeOf(index) }),
    show: index => scrollToIndex(index, { align: 'center', behavior: 'instant' }),
    onFound: () => update(),
  })

  const scrollTo = (to: number, behavior: ScrollBehavior) =>
    scroller?.scrollTo(horizontal ? { left: to, behavior } : { top: to, behavior })
  const shift = createScrollShift(
    () => (horizontal ? scroller?.scrollLeft : scroller?.scrollTop) ?? 0,
    to => scrollTo(to, 'instant'),
  )
  const look = () => {
    const start = shift.position() - scrollMargin
    if (start !== view.start) isUpwards = start < view.start
    view = { start, size: (horizontal ? scroller?.clientWidth : scroller?.clientHeight) ?? 0 }
  }
  const follow = () => {
    look()
    update()
  }
  /** Scrolls by what has come in or grown before the row that is read, and then shows what belongs there. */
  const scrollBy = (distance: number) => {
    if (distance === 0 || !scroller) return update()
    const before = isUpwards
    shift.by(distance)
    look()
    isUpwards = before
    update()
    shift.settle(follow)
  }

  const workOut = () => {
    offsets.update()
    const kept = [...(keep?.() ?? []), ...held.indexes()]
    const next = rowsToShow({ offsets, key, view, overscan, kept, isFound: copies.isFound })
    askForMore(next.last)
    const isSame =
      next.items.length === shown.items.length &&
      next.items.every((item, at) => shallowEqual(item, shown.items[at] ?? {}))
    if (!isSame || next.size !== shown.size) isTold = false
    shown = isSame ? { ...next, items: shown.items } : next
    if (!isSame) copies.follow()
  }
  const update = () => {
    workOut()
    if (isTold) return
    isTold = true
    listeners.tell()
  }
  /** The first rows may be read before `refresh` is called. Later ones wait for it, as it keeps the reader's place. */
  const read = () => {
    if (shown.items.length === 0) workOut()
    return shown
  }
  const askForMore = (last: number) => {
    const length = offsets.count()
    if (length === 0) endCount = undefined
    if (!onEnd || length === 0 || last < length - 1 - endThreshold || endCount === length) return
    endCount = length
    queueMicrotask(onEnd)
  }

  const refresh = () => {
    look()
    const isInView = ({ start, size }: VirtualItem) => start + size > view.start && start < view.start + view.size
    const inView = shown.items.filter(isInView)
    offsets.invalidate()
    offsets.update()
    const places = placesOf([...inView, ...held.rows()], count(), key)
    held.follow(places)
    const { kept: read, below } = rowThatStays(inView, places, isUpwards)
    // What somebody works in, or was led to, stays from whichever side they came.
    const kept = inView.find(({ key }) => held.rows().some(row => row.key === key)) ?? read
    const moved = kept ? offsets.startOf(places.get(kept.key) ?? 0) - kept.start : 0
    if (moved !== 0) joined = moved > 0 && below ? places.get(below.key) : undefined
    scrollBy(moved)
    copies.refresh()
  }

  const measure = (sizes: readonly RowSize[]) => {
    look()
    let { start } = view
    let grownAbove: number | undefined
    for (const { index, width, height } of sizes) {
      if (index >= count()) continue
      // A row comes into view by its end, so that stays when its size turns out. What grows later grows in sight.
      const isAbove = offsets.isMeasured(index)
        ? index === joined || offsets.endOf(index) <= start
        : index <= (joined ?? -1) || offsets.startOf(index) < start
      const grown = offsets.measure(index, horizontal ? width : height)
      if (grown === undefined) continue
      if (isAbove) start += grown
      grownAbove = (grownAbove ?? 0) + (isAbove ? grown : 0)
    }
    if (grownAbove !== undefined) scrollBy(grownAbove)
  }

  const scrollToIndex = (
    index: number,
    { align = 'auto', behavior }: { readonly align?: ScrollAlign; readonly behavior?: ScrollBehavior } = {},
  ) => {
    if (!scroller || index < 0 || index >= offsets.count()) return
    look()
    const item = { start: offsets.startOf(index), size: offsets.sizeOf(index) }
    const offset = view.start + scrollMargin
    const target = scrollTarget(item, { offset, size: view.size, margin: scrollMargin }, align)
    if (target === undefined) return
    // An aim beyond the end would be taken for rows that have yet to be drawn.
    const drawn = (horizontal ? scroller.scrollWidth : scroller.scrollHeight) - view.size
    const end = Math.max(drawn, scrollMargin + offsets.total() - view.size)
    const to = Math.max(0, Math.min(target, end))
    if (behavior === 'smooth') scrollTo(to, behavior)
    else scrollBy(to - offset)
  }

  update()
  return {
    /** What to render; the same list until something changes. */
    items: () => read().items,
    /** The length of all items. */
    size: () => read().size,
    subscribe: listeners.add,
    /** Takes over the element that scrolls; the result lets it go. */
    connect: (element: HTMLElement, { findable = false } = {}): (() => void) => {
      const listening = new AbortController()
      const { signal } = listening
      const onScroll = () => {
        joined = undefined
        follow()
      }
      const sizes = new ResizeObserver(follow)
      scroller = element
      if (findable && options.findable) copies.attach(element, signal)
      held.listen(signal)
      element.addEventListener('scroll', onScroll, { passive: true, signal })
      sizes.observe(element)
      follow()
      return () => {
        listening.abort()
        sizes.disconnect()
        copies.detach()
        if (scroller === element) scroller = undefined
      }
    },
    /** Follows the size of an item's element; the result ends that. */
    measure: (index: number, element: HTMLElement | null | undefined): (() => void) =>
      element ? rows.add(index, element) : () => {},
    /** To be called when all rows are drawn. Measured one by one, each would have the page laid out anew. */
    measureDrawn: rows.measureAdded,
    scrollToIndex,
    /** After the items have changed. */
    refresh,
    /** Shows a searchable text of the item in the element; the result takes it back. */
    findableText: (index: number, element: HTMLElement | null | undefined, piece = 0): (() => void) =>
      element ? copies.addSlot(index, element, piece) : () => {},
    /** Forgets all measured sizes, for other data. */
    reset: () => {
      offsets.forget()
      endCount = undefined
      refresh()
    },
  }
}
