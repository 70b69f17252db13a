import type { ItemKey } from './item-offsets.ts'
import type { VirtualItem } from './virtual-list.ts'

type HeldRowsOptions = {
  /** The rows that are on the page, and which of them holds a node. */
  readonly items: () => readonly VirtualItem[]
  readonly indexAt: (node: Node | null) => number | undefined
  readonly onChange: () => void
}

/** The rows that somebody works in. They stay on the page wherever the list is scrolled to. */
export function createHeldRows({ items, indexAt, onChange }: HeldRowsOptions) {
  /** Those in which the selection begins and ends, which would end if they went. */
  let selected: readonly VirtualItem[] = []
  /** What somebody has opened in the row with the focus, such as a menu or a picture, would go with it. */
  let focused: readonly VirtualItem[] = []
  let isCopied = false

  const focus = () => {
    const index = indexAt(document.activeElement)
    focused = items().filter(item => item.index === index)
  }
  /** Also where somebody has only clicked: from there they may select with Shift. */
  const select = () => {
    const { anchorNode = null, focusNode = null } = document.getSelection() ?? {}
    const indexes = [indexAt(anchorNode), indexAt(focusNode)]
    selected = items().filter(({ index }) => indexes.includes(index))
  }
  /** The browser copies what is on the page, so all rows that are selected come there for the moment. */
  const copy = () => {
    select() // the event may have yet to come
    if (selected.length < 2) return
    isCopied = true
    onChange()
    setTimeout(() => {
      isCopied = false
      onChange()
    })
  }

  return {
    rows: (): readonly VirtualItem[] => [...selected, ...focused],
    indexes(): readonly number[] {
      const ends = selected.map(({ index }) => index)
      const first = Math.min(...ends)
      const between = isCopied ? Array.from({ length: Math.max(...ends) - first }, (_, at) => first + at) : []
      return [...ends, ...between, ...focused.map(({ index }) => index)]
    },
    /** Takes over where the rows are now; those that are gone aren't held any more. */
    follow(places: ReadonlyMap<ItemKey, number>) {
      const moved = (row: VirtualItem) => ({ ...row, index: places.get(row.key) ?? -1 })
      const isThere = ({ index }: VirtualItem) => index >= 0
      selected = selected.map(moved).filter(isThere)
      focused = focused.map(moved).filter(isThere)
    },
    listen(signal: AbortSignal) {
      document.addEventListener('copy', copy, { capture: true, signal })
      document.addEventListener('selectionchange', select, { signal })
      document.addEventListener('focusin', focus, { signal })
    },
  }
}
