import { CopyLayout } from './copy-layout.ts'
import type { FindableList } from './findable-list.ts'
import { hideFindable, RowCopy } from './row-copy.ts'
import { supportsFindInPage } from './watch-findable.ts'

/** Lets the browser's search find the rows of a list that aren't rendered; nothing where the browser can't tell. */
export const attachFindable = (list: FindableList, scroller: HTMLElement): TextMirror | undefined =>
  supportsFindInPage() ? new TextMirror(list, scroller) : undefined

const OVER_ROW = 'position: absolute; overflow: hidden; opacity: 0; pointer-events: none;'

/** Hidden copies of all rows' texts, inside the scrolling element of a list. */
export class TextMirror {
  readonly #list: FindableList
  readonly #scroller: HTMLElement
  #rows: readonly RowCopy[] = []
  readonly #layout: CopyLayout
  /** Rendered rows outside the rendered part, such as one that has the focus: the search finds them as they are. */
  #apart: ReadonlySet<number> = new Set()
  #found = -1
  /** There until the found row has been rendered. */
  #frame: number | undefined

  constructor(list: FindableList, scroller: HTMLElement) {
    this.#list = list
    this.#scroller = scroller
    this.#layout = new CopyLayout(scroller)
    for (const layer of this.#layout.layers) {
      layer.addEventListener('beforematch', ({ target }) => {
        const found = this.#rows.find(({ element }) => element === target)
        this.#followRows() // the list may have others by now
        const index = found ? this.#rows.indexOf(found) : -1
        if (index >= 0) this.#find(index)
      })
    }
    this.#followRows()
    for (const index of list.slots.keys()) this.adopt(index)
    this.sync()
  }

  /** Follows the rendered rows. */
  sync() {
    if (this.#frame !== undefined) return
    const list = this.#list
    if (this.#rows.length !== list.count()) {
      if (!list.key) return this.refresh()
      this.#followRows()
    }
    const [first, last] = list.range()
    const rendered = new Set(list.items().map(({ index }) => index))
    if (this.#found >= 0 && !rendered.has(this.#found)) this.release()
    this.#layout.show(first, last)
    const apart = new Set([...rendered].filter(index => index < first || index > last))
    for (const index of apart) this.#rows[index]?.element.setAttribute('hidden', '')
    for (const index of this.#apart) if (!apart.has(index)) this.#hide(index)
    this.#apart = apart
  }

  /** Takes over the texts as they are now. */
  refresh() {
    this.#followRows()
    this.sync()
    for (const [index, row] of this.#rows.entries()) {
      if (row.update(this.#list.pieces(index))) this.adopt(index)
    }
  }

  /** Moves the text of a row into the places that its rendered element has for it. */
  adopt(index: number) {
    const row = index === this.#found ? undefined : this.#rows[index]
    this.#list.slots.get(index)?.forEach((slot, piece) => slot && row?.lend(piece, slot.el))
  }

  /** Takes a piece of text back from a place that goes away. */
  restore(index: number, piece: number, element: HTMLElement) {
    this.#rows[index]?.takeBack(piece, element)
  }

  /** The row that the search has found; -1 when there is none. */
  matching(): number {
    return this.#found
  }

  /** Forgets what was found. */
  release() {
    const index = this.#found
    const copy = this.#rows[index]?.element
    if (this.#frame !== undefined) cancelAnimationFrame(this.#frame)
    this.#frame = undefined
    this.#found = -1
    if (!copy) return
    copy.removeAttribute('style')
    hideFindable(copy)
    this.#layout.held = undefined
    this.#layout.putBack(index)
  }

  detach() {
    this.release()
    this.#layout.detach()
  }

  /** Rows that stay keep their copies: what changes lies between those at the start and those at the end. */
  #followRows() {
    const list = this.#list
    const rows = this.#rows
    const count = list.count()
    const keyOf = (index: number) => list.key?.(index) ?? index
    const most = Math.min(count, rows.length)
    let first = 0
    while (first < most && rows[first]?.key === keyOf(first)) first++
    let after = 0
    while (after < most - first && rows.at(-1 - after)?.key === keyOf(count - 1 - after)) after++
    const removed = rows.length - first - after
    const added = Array.from(
      { length: count - first - after },
      (_, at) => new RowCopy(keyOf(first + at), list.pieces(first + at)),
    )
    if (removed + added.length === 0) return

    this.release()
    for (const index of this.#apart) this.#hide(index)
    this.#apart = new Set()
    this.#rows = [...rows.slice(0, first), ...added, ...rows.slice(first + removed)]
    this.#layout.replace(
      first,
      removed,
      added.map(({ element }) => element),
    )
  }

  #hide(index: number) {
    const copy = this.#rows[index]?.element
    if (copy) hideFindable(copy)
  }

  /** The browser is about to scroll to the copy, so the copy has to be where the row will be. */
  #find(index: number) {
    const copy = this.#rows[index]?.element
    if (!copy) return
    if (index !== this.#found) this.release()
    this.#found = index
    this.#layout.held = copy
    this.#frame = requestAnimationFrame(() => this.#showFound())
    this.#list.reveal(index)

    const layer = this.#layout.layerOf(copy)
    const { start, size } = this.#list.place(index)
    const { clientLeft, clientTop, clientWidth, clientHeight } = this.#scroller
    const outer = this.#scroller.getBoundingClientRect()
    const origin = layer.getBoundingClientRect()
    const [x, y] = [outer.left + clientLeft - origin.left, outer.top + clientTop - origin.top]
    const [left, top, width, height] = this.#list.horizontal()
      ? [x + start, y, size, clientHeight]
      : [x, y + start, clientWidth, size]
    copy.style.cssText = `${OVER_ROW} left: ${left}px; top: ${top}px; width: ${width}px; height: ${height}px`
  }

  #showFound() {
    const index = this.#found
    const copy = this.#rows[index]?.element
    const slots = this.#list.slots.get(index)
    const row = this.#list.elements.get(index)
    this.#frame = undefined
    const shown = row ?? slots?.find(Boolean)?.el
    shown?.scrollIntoView({ block: 'nearest', inline: 'nearest' })
    if (slots) {
      this.release()
      this.adopt(index)
    } else if (row && copy) {
      row.append(copy)
      copy.style.cssText = `${OVER_ROW} left: 0; top: 0; width: 100%; height: 100%`
    }
    this.sync()
  }
}
