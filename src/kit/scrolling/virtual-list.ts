import { shallowEqual } from '#kit/core/state/equality.ts'
import { createListeners } from '#src/lib/listeners.ts'
import type { TextMirror } from '#kit/overlays/find-in-page/attach-findable.ts'
import type { FindableList } from '#kit/overlays/find-in-page/findable-list.ts'
import { createItemOffsets, type ItemKey } from './item-offsets.ts'
import { createRowElements } from './row-elements.ts'
import { createScrollShift } from './scroll-shift.ts'
import { type ScrollAlign, scrollTarget } from './scroll-target.ts'
import { createTextSlots } from './text-slots.ts'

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

const NOWHERE = [-1, -1] as const
const NO_ITEM = -1

/**
 * Decides which rows of a long list are rendered, and where. The page draws them, and gives each to `measure`. It must
 * read `items` through `useSyncExternalStore`: rows that come any later leave a gap while somebody scrolls.
 */
export function createVirtualList(options: VirtualListOptions) {
  const { count, scrollMargin = 0, overscan = 4, endThreshold = 10, horizontal = false, keep, onEnd } = options
  const key = (index: number) => options.key?.(index) ?? String(index)
  const offsets = createItemOffsets({ count, key, estimate: options.estimate })
  const listeners = createListeners()
  let scroller: HTMLElement | undefined
  let offset = 0
  let viewport = 0
  let items: readonly VirtualItem[] = []
  /** The items as others last heard of them. */
  let told = items
  let range: readonly [first: number, last: number] = NOWHERE
  /** The count at which `onEnd` was called. */
  let endCount = NO_ITEM
  let found = NO_ITEM
  /** Rows that others pushed out of view stay rendered until the page has scrolled after them. */
  let pushed: readonly number[] = []
  let mirror: TextMirror | undefined

  const pieces = (index: number): readonly string[] => {
    const texts = (index < count() && options.findable?.(index)) || ''
    return typeof texts === 'string' ? [texts] : texts
  }
  const slots = createTextSlots(pieces, () => mirror)
  const rows = createRowElements((index, element) => measure(index, element))

  const position = () => (horizontal ? scroller?.scrollLeft : scroller?.scrollTop) ?? 0
  const moveTo = (to: number) => {
    if (horizontal) scroller?.scrollTo({ left: to, behavior: 'instant' })
    else scroller?.scrollTo({ top: to, behavior: 'instant' })
  }
  const shift = createScrollShift(position, moveTo)
  const read = () => {
    offset = position()
    viewport = (horizontal ? scroller?.clientWidth : scroller?.clientHeight) ?? 0
  }

  /** Brings the offsets in step with the items, and notes which rendered ones have another place now. */
  const updateOffsets = () => {
    if (!offsets.update()) return
    const moved = items.filter(({ index, key: itemKey }) => index >= offsets.count() || key(index) !== itemKey)
    if (moved.length === 0) return
    if (moved.some(item => item.found)) found = NO_ITEM
    const keys = new Set([...moved, ...items.filter(({ index }) => pushed.includes(index))].map(item => item.key))
    pushed = Array.from({ length: offsets.count() }, (_, index) => index).filter(index => keys.has(key(index)))
  }
  const compute = () => {
    updateOffsets()
    const next = itemsInView()
    if (next.length !== items.length || next.some((item, at) => !shallowEqual(item, items[at] ?? {}))) items = next
  }
  const itemsInView = (): readonly VirtualItem[] => {
    const length = offsets.count()
    if (length === 0) {
      range = NOWHERE
      endCount = NO_ITEM
      return []
    }
    const start = offset - scrollMargin
    const first = offsets.firstBeyond(Math.max(0, start))
    let last = first
    while (last < length - 1 && offsets.endOf(last) < start + viewport) last++
    if (onEnd && last >= length - 1 - endThreshold && endCount !== length) {
      endCount = length
      queueMicrotask(onEnd)
    }
    range = [Math.max(0, first - overscan), Math.min(length - 1, last + overscan)]
    const indexes = new Set([...(keep?.() ?? []), ...pushed].filter(index => index >= 0 && index < length))
    for (let index = range[0]; index <= range[1]; index++) indexes.add(index)
    return Array.from(indexes)
      .sort((a, b) => a - b)
      .map(index => {
        const item = { index, key: key(index), start: offsets.startOf(index), size: offsets.sizeOf(index) }
        return index === found ? { ...item, found: true } : item
      })
  }
  const update = () => {
    compute()
    if (items === told) return
    told = items
    const rendered = new Set(items.map(({ index }) => index))
    if (!rendered.has(found)) found = NO_ITEM
    slots.keepOnly(rendered)
    mirror?.sync()
    listeners.tell()
  }
  const setFound = (index: number) => {
    if (index === found) return
    found = index
    compute()
    if (items === told) return
    told = items
    listeners.tell()
  }

  const measure = (index: number, element: HTMLElement) => {
    if (index >= count()) return
    const { width, height } = element.getBoundingClientRect()
    updateOffsets()
    // A row comes into view by its end, so that stays when its size turns out. What grows later grows in sight.
    const start = offset - scrollMargin
    const isAbove = offsets.isMeasured(index) ? offsets.endOf(index) <= start : offsets.startOf(index) < start
    const grown = offsets.measure(index, horizontal ? width : height)
    if (grown === undefined) return
    if (!isAbove || !scroller) return update()
    shift.by(grown)
    read()
    update()
    shift.settle()
  }

  const scrollToIndex = (
    index: number,
    { align = 'auto', behavior }: { readonly align?: ScrollAlign; readonly behavior?: ScrollBehavior } = {},
  ) => {
    updateOffsets()
    if (!scroller || index < 0 || index >= offsets.count()) return
    read()
    const item = { start: offsets.startOf(index), size: offsets.sizeOf(index) }
    const target = scrollTarget(item, { offset, size: viewport, margin: scrollMargin }, align)
    if (target === undefined || target === offset) return
    const to = Math.max(0, target)
    scroller.scrollTo(horizontal ? { left: to, behavior } : { top: to, behavior })
    read()
    update()
  }

  const refresh = () => {
    offsets.invalidate()
    read()
    update()
    if (mirror) mirror.refresh()
    else slots.writeAll()
  }

  const findableList: FindableList = {
    count,
    key,
    pieces,
    horizontal: () => horizontal,
    scroller: () => scroller,
    items: () => items,
    range: () => range,
    elements: rows.byIndex,
    slots: slots.byIndex,
    place: index => ({ start: offsets.startOf(index) + scrollMargin - offset, size: offsets.sizeOf(index) }),
    reveal: index => {
      found = index
      scrollToIndex(index, { align: 'center', behavior: 'instant' })
      if (items.some(item => item.found)) return
      found = NO_ITEM
      setFound(index)
    },
  }
  const attachMirror = async (element: HTMLElement, signal: AbortSignal) => {
    const { attachFindable } = await import('#kit/overlays/find-in-page/attach-findable.ts')
    if (!signal.aborted) mirror ??= attachFindable(findableList, element)
  }

  return {
    /** What to render; the same list until something changes. */
    items: () => {
      compute()
      return items
    },
    /** The length of all items. */
    size: () => {
      updateOffsets()
      return offsets.total()
    },
    subscribe: listeners.add,
    /** Takes over the element that scrolls; the result lets it go. */
    connect: (element: HTMLElement, { findable = false } = {}): (() => void) => {
      const listening = new AbortController()
      const { signal } = listening
      const follow = () => {
        read()
        update()
      }
      const onScroll = () => {
        pushed = []
        follow()
      }
      const endReveal = () => {
        if (found === NO_ITEM) return
        mirror?.release()
        setFound(NO_ITEM)
      }
      const sizes = new ResizeObserver(follow)
      scroller = element
      if (findable && options.findable) void attachMirror(element, signal)
      element.addEventListener('pointerdown', endReveal, { signal })
      element.addEventListener('keydown', endReveal, { signal })
      element.addEventListener('scroll', onScroll, { passive: true, signal })
      sizes.observe(element)
      follow()
      return () => {
        listening.abort()
        sizes.disconnect()
        mirror?.detach()
        mirror = undefined
        if (scroller === element) scroller = undefined
      }
    },
    /** Measures an item's element now and whenever its size changes; the result ends that. */
    measure: (index: number, element: HTMLElement | null | undefined): (() => void) =>
      element ? rows.add(index, element) : () => {},
    scrollToIndex,
    /** After the items have changed. */
    refresh,
    /** Shows a searchable text of the item in the element; the result takes it back. */
    findableText: (index: number, element: HTMLElement | null | undefined, piece = 0): (() => void) =>
      element ? slots.add(index, element, piece) : () => {},
    /** Forgets all measured sizes, for other data. */
    reset: () => {
      offsets.forget()
      endCount = NO_ITEM
      refresh()
    },
  }
}
