import { findableElement, hideFindable } from './row-copy.ts'

/** So many copies are moved as one. */
const BLOCK_SIZE = 100

/**
 * Keeps the copies of rows in the order of the list around the rendered ones: in whole blocks where no row of the block
 * is rendered, one by one next to those that are. The copies of rendered rows are nowhere.
 */
export class CopyLayout {
  /** What the search has found stays where it was put. */
  held: HTMLElement | undefined
  readonly #copies: readonly HTMLElement[]
  readonly #blocks: readonly HTMLElement[]
  readonly #before = makeLayer()
  readonly #after = makeLayer()
  readonly #edgeBefore = new Edge()
  readonly #edgeAfter = new Edge()
  #first = 0
  #last = -1

  constructor(scroller: HTMLElement, copies: readonly HTMLElement[]) {
    this.#copies = copies
    this.#blocks = Array.from({ length: Math.ceil(copies.length / BLOCK_SIZE) }, findableElement)
    this.#before.append(this.#edgeBefore.element)
    this.#after.append(this.#edgeAfter.element)
    scroller.prepend(this.#before)
    scroller.append(this.#after)
  }

  get layers(): readonly HTMLElement[] {
    return [this.#before, this.#after]
  }

  /** The layer on which a copy lies; one that lies on none is put onto the last. */
  layerOf(copy: HTMLElement): HTMLElement {
    const layer = this.layers.find(candidate => candidate.contains(copy))
    if (!layer) this.#after.append(copy)
    return layer ?? this.#after
  }

  /** Leaves a gap for the rendered rows; both numbers are -1 when there are none. */
  show(first: number, last: number) {
    this.#first = first
    this.#last = last
    const { low, high } = this.#gap()
    this.#moveBlocks(low, high)
    this.#edgeBefore.show(this.#copies, low * BLOCK_SIZE, Math.max(first, low * BLOCK_SIZE), this.held)
    this.#edgeAfter.show(this.#copies, last < 0 ? 0 : last + 1, last < 0 ? 0 : (high + 1) * BLOCK_SIZE, this.held)
  }

  /** Puts a copy back that was held. */
  putBack(index: number) {
    const copy = this.#copies[index]
    const place = this.#placeOf(index)
    if (!copy || !place) return copy?.remove()
    const following = this.#copies.slice(index + 1, index + 2 * BLOCK_SIZE)
    place.insertBefore(copy, following.find(({ parentNode }) => parentNode === place) ?? null)
    hideFindable(place)
  }

  detach() {
    for (const layer of this.layers) layer.remove()
  }

  /** The blocks in which rows are rendered. */
  #gap() {
    if (this.#last < 0) return { low: this.#blocks.length, high: this.#blocks.length - 1 }
    return { low: Math.floor(this.#first / BLOCK_SIZE), high: Math.floor(this.#last / BLOCK_SIZE) }
  }

  #moveBlocks(low: number, high: number) {
    const blocks = [...this.#blocks.entries()]
    let next = this.#edgeBefore.element
    for (const [index, block] of blocks.slice(0, low).toReversed()) {
      // The blocks beyond are there as well.
      if (block.parentNode === this.#before) break
      this.#fill(index, block)
      next.before(block)
      next = block
    }
    let previous = this.#edgeAfter.element
    for (const [index, block] of blocks.slice(high + 1)) {
      if (block.parentNode === this.#after) break
      this.#fill(index, block)
      previous.after(block)
      previous = block
    }
    for (const [, block] of blocks.slice(low, high + 1)) block.remove()
  }

  #fill(index: number, block: HTMLElement) {
    const copies = this.#copies.slice(index * BLOCK_SIZE, (index + 1) * BLOCK_SIZE).filter(copy => copy !== this.held)
    if (block.childElementCount !== copies.length) block.append(...copies)
    hideFindable(block)
  }

  #placeOf(index: number): HTMLElement | undefined {
    const { low, high } = this.#gap()
    const block = Math.floor(index / BLOCK_SIZE)
    if (block < low || block > high) return this.#blocks[block]
    if (index < this.#first) return this.#edgeBefore.element
    return index > this.#last ? this.#edgeAfter.element : undefined
  }
}

/** The copies between a whole block and the rendered rows. */
class Edge {
  readonly element = findableElement()
  #from = 0
  #to = 0

  /** Moves only what changes. */
  show(copies: readonly HTMLElement[], from: number, to: number, held: HTMLElement | undefined) {
    const stays = (index: number) => index >= from && index < to
    const free = (start: number, end: number) => copies.slice(start, end).filter(copy => copy !== held)
    for (const [offset, copy] of copies.slice(this.#from, this.#to).entries()) {
      if (!stays(this.#from + offset) && copy.parentNode === this.element) copy.remove()
    }
    if (from < this.#to && to > this.#from) {
      this.element.prepend(...free(from, this.#from))
      this.element.append(...free(this.#to, to))
    } else this.element.append(...free(from, to))
    this.#from = from
    this.#to = to
    hideFindable(this.element)
  }
}

/** A place without size, on which a copy that was found can be put over its row. */
function makeLayer(): HTMLElement {
  const layer = document.createElement('div')
  layer.setAttribute('data-findable-layer', '')
  layer.style.cssText = 'position: absolute; left: 0; top: 0; width: 0; height: 0'
  return layer
}
