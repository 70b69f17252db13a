import { createStickToBottom } from '#kit/scrolling/stick-to-bottom.ts'
import { createVirtualList } from '#kit/scrolling/virtual-list.ts'

export type ListItem = {
  readonly key: string
  /** It stays on the page wherever the list is scrolled to. */
  readonly kept?: boolean
}

const ESTIMATED_PX = 64
/** The space around the rows, in pixels. */
const LIST_PADDING = 16
/** Chats grow by whole lines, so who is a few pixels up reads there. */
const AT_END_PX = 4

/**
 * What decides which rows are on the page, and whether the list follows its end. They read the latest items. The
 * browser's search finds what `textOf` gives.
 */
export function createMessageListControllers<Item extends ListItem>(textOf: (item: Item) => string) {
  let items: readonly Item[] = []
  let kept: readonly number[] = []
  const list = createVirtualList({
    count: () => items.length,
    key: index => items[index]?.key,
    estimate: () => ESTIMATED_PX,
    overscan: 6,
    scrollMargin: LIST_PADDING,
    keep: () => kept,
    findable: index => items[index] && textOf(items[index]),
  })
  const stick = createStickToBottom({ threshold: AT_END_PX, keepsPlace: false })
  return {
    list,
    stick,
    /** The items as the list knows them. */
    known: () => items,
    setKnown: (next: readonly Item[]) => {
      items = next
      kept = next.flatMap((item, index) => (item.kept ? [index] : []))
    },
  }
}
