/** Hidden copies of rows, for the browser's search: one layer before the content and one after it. */
const FINDABLE_LAYER = '[data-findable-layer]'
const FINDABLE_LAYERS = 2

/** A row that the person reads, and where its top lies in the scrolled content. */
export type ReadingAnchor = { readonly row: Element; readonly offset: number }

/** The elements from the scroller down to the one that holds the rows, past wrappers that give them room. */
export function rowHolders(scroller: Element): readonly Element[] {
  const holders = [scroller]
  let inner = onlyChild(scroller)
  while (inner?.firstElementChild) {
    holders.push(inner)
    inner = onlyChild(inner)
  }
  return holders
}

/** The first row of which something shows. */
export function findReadingAnchor(scroller: Element): ReadingAnchor | undefined {
  const rows = rowHolders(scroller).at(-1)?.children
  const edges = scroller.getBoundingClientRect()
  let low = 0
  let high = rows?.length ?? 0
  let found: { readonly row: Element; readonly top: number } | undefined
  while (low < high) {
    const middle = (low + high) >> 1
    let probe = middle
    while (probe < high && !isShown(rows?.[probe])) probe++
    const row = rows?.[probe]
    if (!row || probe === high) {
      high = middle
      continue
    }
    const { top, bottom } = row.getBoundingClientRect()
    if (bottom <= edges.top) low = probe + 1
    else {
      found = { row, top }
      high = middle
    }
  }
  if (!found || found.top >= edges.bottom) return undefined
  return anchorAt(scroller, found.row)
}

export const anchorAt = (scroller: Element, row: Element): ReadingAnchor => ({
  row,
  offset: row.getBoundingClientRect().top - scroller.getBoundingClientRect().top + scroller.scrollTop,
})

/** How far the row has moved in the content; 0 once it is gone. */
export const shiftOfAnchor = (scroller: Element, { row, offset }: ReadingAnchor): number =>
  scroller.contains(row) ? anchorAt(scroller, row).offset - offset : 0

function onlyChild({ children }: Element): Element | undefined {
  if (children.length > 1 + FINDABLE_LAYERS) return undefined
  const [child, ...others] = [...children].filter(element => !element.matches(FINDABLE_LAYER))
  return others.length === 0 ? child : undefined
}

const isShown = (row: Element | undefined) => row !== undefined && row.getClientRects().length > 0
