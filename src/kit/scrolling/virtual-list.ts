import { shallowEqual } from '#kit/core/state/equality.ts'
import { whenIdle } from '#kit/core/state/later.ts'
import { createListeners } from '#src/lib/listeners.ts'
import type { TextMirror } from '#kit/overlays/find-in-page/attach-findable.ts'
import type { FindableList } from '#kit/overlays/find-in-page/findable-list.ts'
import { createItemOffsets, type ItemKey } from './item-offsets.ts'
import { createRowElements, type RowSize } from './row-elements.ts'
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
/** After so long without another row somebody has stopped scrolling. */
const REST_MS = 150
const COPIES_AT_ONCE = 500

/**
 * Decides which rows of a long list are rendered, and where. The page draws them, gives each to `measure`, and calls
 * `measureDrawn` when all are there. It must read `items` through `useSyncExternalStore`: rows that come any later
 * leave a gap while somebody scrolls.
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
  /** How far what is read has moved in the list, which the page has yet to scroll after. */
  let owed = 0
  /** The row below the ones that came in last. What changes in it with them, such as a heading, is at its top. */
  let joined: ItemKey | undefined
  /** The rows in which the selection begins and ends, which would end if they went. */
  let selected: readonly VirtualItem[] = []
  /** The row that has the focus: what somebody has opened there, such as a menu or a picture, would go with it. */
  let focused: readonly VirtualItem[] = []
  let isCopied = false
  let mirror: TextMirror | undefined
  /** How many rows have copies of their texts. */
  let copied = 0
  /** The texts have changed since the copies were made. */
  let hasNews = false
  let resting: ReturnType<typeof setTimeout> | undefined

  const pieces = (index: number): readonly string[] => {
    const texts = (index < count() && options.findable?.(index)) || ''
    return typeof texts === 'string' ? [texts] : texts
  }
  const slots = createTextSlots(pieces, () => mirror)
  const rows = createRowElements(sizes => measure(sizes))

  const moveTo = (to: number) => {
    if (horizontal) scroller?.scrollTo({ left: to, behavior: 'instant' })
    else scroller?.scrollTo({ top: to, behavior: 'instant' })
  }
  const shift = createScrollShift(() => (horizontal ? scroller?.scrollLeft : scroller?.scrollTop) ?? 0, moveTo)
  const read = () => {
    offset = shift.position() + owed
    viewport = (horizontal ? scroller?.clientWidth : scroller?.clientHeight) ?? 0
  }
  /** Scrolls by what has come in or grown before the row that is read, and then shows what belongs there. */
  const scrollAfter = (grown: number) => {
    const distance = owed + grown
    owed = 0
    if (distance === 0 || !scroller) return update()
    shift.by(distance)
    read()
    update()
    shift.settle(follow)
  }
  const follow = () => {
    read()
    update()
  }

  /** Brings the offsets in step with the items. What is read keeps its place, whatever comes and goes before it. */
  const updateOffsets = () => {
    const before = offsets.count()
    if (!offsets.update() || before === 0) return
    if (items.some(item => item.found && key(item.index) !== item.key)) found = NO_ITEM
    const start = offset - scrollMargin
    const shown = items.filter(item => item.start + item.size > start && item.start < start + viewport)
    const places = placesOf([...shown, ...selected, ...focused])
    const moveAlong = (held: readonly VirtualItem[]) =>
      held.flatMap(item => {
        const index = places.get(item.key)
        return index === undefined ? [] : { ...item, index }
      })
    selected = moveAlong(selected)
    focused = moveAlong(focused)
    // A row that asks for others, or whose neighbour is gone, doesn't tell where the text is.
    const isRead = (item: VirtualItem, at: number) => {
      const [place, next] = [places.get(item.key), shown[at + 1]]
      return place !== undefined && (!next || places.get(next.key) === place + 1)
    }
    const reading = shown.find(isRead) ?? shown.find(item => places.has(item.key))
    if (!reading) return
    const moved = offsets.startOf(places.get(reading.key) ?? 0) - reading.start
    if (moved > 0) joined = reading.key
    owed += moved
    offset += moved
  }
  /** Where the items are now. */
  const placesOf = (sought: readonly VirtualItem[]): ReadonlyMap<ItemKey, number> => {
    if (sought.every(item => item.index < offsets.count() && key(item.index) === item.key)) {
      return new Map(sought.map(item => [item.key, item.index]))
    }
    const keys = new Set(sought.map(item => item.key))
    const places = new Map<ItemKey, number>()
    for (let index = 0; index < offsets.count() && places.size < keys.size; index++) {
      if (keys.has(key(index))) places.set(key(index), index)
    }
    return places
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
    const ends = selected.map(({ index }) => index)
    const kept = [...(keep?.() ?? []), ...ends, ...focused.map(({ index }) => index)]
    const indexes = new Set(kept.filter(index => index >= 0 && index < length))
    for (let index = range[0]; index <= range[1]; index++) indexes.add(index)
    if (isCopied) for (let index = Math.min(...ends); index < Math.max(...ends); index++) indexes.add(index)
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
    followLater()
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

  const measure = (sizes: readonly RowSize[]) => {
    updateOffsets()
    read()
    let start = offset - scrollMargin
    let grownAbove: number | undefined
    for (const { index, width, height } of sizes) {
      if (index >= count()) continue
      // A row comes into view by its end, so that stays when its size turns out. What grows later grows in sight.
      const isAbove =
        key(index) === joined ||
        (offsets.isMeasured(index) ? offsets.endOf(index) <= start : offsets.startOf(index) < start)
      const grown = offsets.measure(index, horizontal ? width : height)
      if (grown === undefined) continue
      if (isAbove) start += grown
      grownAbove = (grownAbove ?? 0) + (isAbove ? grown : 0)
    }
    if (grownAbove !== undefined) scrollAfter(grownAbove)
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
    if (target === undefined) return
    // An aim beyond the end would be taken for rows that have yet to be drawn.
    const drawn = (horizontal ? scroller.scrollWidth : scroller.scrollHeight) - viewport
    const end = Math.max(drawn, scrollMargin + offsets.total() - viewport)
    const to = Math.max(0, Math.min(target, end))
    if (behavior !== 'smooth') return scrollAfter(to - offset)
    scroller.scrollTo(horizontal ? { left: to, behavior } : { top: to, behavior })
  }

  const refresh = () => {
    offsets.invalidate()
    read()
    updateOffsets()
    scrollAfter(0)
    hasNews = true
    // What shows its text by the copies has to show it now.
    if (mirror && slots.byIndex.size > 0) followNow()
    else if (mirror) followLater()
    else slots.writeAll()
  }

  const holdFocused = () => {
    const index = rows.indexAt(document.activeElement)
    focused = items.filter(item => item.index === index)
  }
  /** Also where somebody has only clicked: from there they may select with Shift. */
  const select = () => {
    const { anchorNode = null, focusNode = null } = document.getSelection() ?? {}
    const indexes = [rows.indexAt(anchorNode), rows.indexAt(focusNode)]
    selected = items.filter(({ index }) => indexes.includes(index))
  }
  /** The browser copies what is on the page, so all rows that are selected come there for the moment. */
  const copy = () => {
    select() // the event may have yet to come
    if (selected.length < 2) return
    isCopied = true
    update()
    setTimeout(() => {
      isCopied = false
      update()
    })
  }

  /** Brings the copies of the rows' texts in step. Nobody searches while they scroll, so that waits for a rest. */
  const followNow = () => {
    clearTimeout(resting)
    if (hasNews) mirror?.refresh()
    else mirror?.sync()
    hasNews = false
  }
  const followLater = () => {
    clearTimeout(resting)
    if (mirror) resting = setTimeout(() => whenIdle(followNow), REST_MS)
  }

  const findableList: FindableList = {
    count: () => Math.min(copied, count()),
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
    /** Thousands of copies at once would hold up what somebody does meanwhile. */
    const copyMore = () => {
      if (signal.aborted) return
      copied = copied + COPIES_AT_ONCE < count() ? copied + COPIES_AT_ONCE : Infinity
      mirror ??= attachFindable(findableList, element)
      mirror?.sync()
      for (const index of slots.byIndex.keys()) mirror?.adopt(index)
      if (copied !== Infinity) whenIdle(copyMore)
    }
    whenIdle(copyMore)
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
      const onScroll = () => {
        joined = undefined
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
      document.addEventListener('copy', copy, { capture: true, signal })
      document.addEventListener('selectionchange', select, { signal })
      document.addEventListener('focusin', holdFocused, { signal })
      sizes.observe(element)
      follow()
      return () => {
        listening.abort()
        sizes.disconnect()
        clearTimeout(resting)
        mirror?.detach()
        mirror = undefined
        copied = 0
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
      element ? slots.add(index, element, piece) : () => {},
    /** Forgets all measured sizes, for other data. */
    reset: () => {
      offsets.forget()
      endCount = NO_ITEM
      refresh()
    },
  }
}
