import { isNothingFocused } from './focus-request.ts'
import type { ListEntries } from './list-entries.ts'
import type { RenderedItem } from './list-entry.ts'
import type { ListOptions } from './list-options.ts'
import { scrollIntoViewWithin } from './scroll-into-view.ts'

type Highlight = (key: string | null, how?: { readonly focus?: boolean; readonly event?: Event }) => void

/** Keeps one item highlighted, in view and, with real focus, focused, while items come and go. */
export function createListHighlight(
  options: ListOptions,
  { entries, dataEntry }: Pick<ListEntries, 'entries' | 'dataEntry'>,
  itemOf: (key: string) => RenderedItem | undefined,
) {
  const { store } = options
  /** The highlighted key whose item was brought into view. */
  let shown: string | null = null

  const takesFocus = () => options.focus === 'real' && options.active
  const highlightedItem = () => {
    const { highlighted } = store.get()
    const item = highlighted === null ? undefined : itemOf(highlighted)
    return item?.el.isConnected ? item : undefined
  }
  const show = ({ key, el }: RenderedItem) => {
    shown = key
    if (options.keepInView !== false) scrollIntoViewWithin(el, options.container)
  }
  const report = (key: string | null, event?: Event) => {
    if (!options.onHighlight && !options.onLastReached) return
    const all = entries()
    const index = key === null ? -1 : all.findIndex(entry => entry.key === key)
    options.onHighlight?.(key, index, event)
    const last = options.skipDisabled ? all.findLastIndex(entry => !entry.disabled) : all.length - 1
    if (index >= 0 && index === Math.max(0, last)) options.onLastReached?.()
  }

  const highlight: Highlight = (key, { focus = true, event } = {}) => {
    store.set({ highlighted: key })
    report(key, event)
    shown = null
    const item = highlightedItem()
    if (!item) return
    if (focus && takesFocus()) item.el.focus({ preventScroll: true })
    show(item)
  }

  return {
    highlight,
    /** An item may be highlighted before it is rendered, and is rendered anew while it is. */
    itemsCame: (items: ReadonlySet<RenderedItem>) => {
      const item = highlightedItem()
      if (!item || !items.has(item)) return
      if (takesFocus() && !item.el.contains(document.activeElement)) item.el.focus({ preventScroll: true })
      if (shown !== item.key) show(item)
    },
    itemsWent: (keys: readonly string[]) => {
      const { highlighted } = store.get()
      if (highlighted === null || !keys.includes(highlighted)) return
      // An item that the data still has was only scrolled or filtered away.
      if (!dataEntry(highlighted)) highlight(null)
      if (takesFocus() && isNothingFocused()) options.container?.focus({ preventScroll: true })
    },
    itemsMoved: () => {
      const item = highlightedItem()
      if (!item || !isNothingFocused()) return
      if (takesFocus()) item.el.focus({ preventScroll: true })
      show(item)
    },
  }
}
