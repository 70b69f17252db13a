import { findableElement, hideFindable } from './row-copy.ts'

/** So many copies are moved as one. */
const BLOCK_SIZE = 100
const LARGEST_BLOCK = 2 * BLOCK_SIZE

/**
 * Keeps the copies of rows in the order of the list around the rendered ones: in whole blocks where no row of the block
 * is rendered, one by one next to those that are. The copies of rendered rows are nowhere.
 */
export class CopyLayout {
  /** What the search has found stays where it was put. */
  held: HTMLElement | undefined
  #copies: readonly HTMLElement[] = []
  #blocks: readonly Block[] = []
  readonly #before = makeLayer()
  readonly #after = makeLayer()
  readonly #edgeBefore = new Edge()
  readonly #edgeAfter = new Edge()
  #first = 0
  #last = -1

  constructor(scroller: HTMLElement) {
    this.#before.append(this.#edgeBefore.element)
    this.#after.append(this.#edgeAfter.element)
    scroller.prepend(this.#before)
    scroller.append(this.#after)
  }

  /** Puts copies in the place of others; `show` comes next. */
  replace(start: number, removed: number, added: readonly HTMLElement[]) {
    const end = start + removed
    this.#edgeBefore.clear()
    this.#edgeAfter.clear()
    for (const copy of this.#copies.slice(start, end)) copy.remove()
    this.#copies = [...this.#copies.slice(0, start), ...added, ...this.#copies.slice(end)]

    let next = 0
    let coming = added.length
    const blocks = this.#blocks.flatMap(block => {
      const from = next
      next += block.size
      block.size -= Math.max(0, Math.min(end, next) - Math.max(start, from))
      const taken = start <= next ? coming : 0
      coming -= taken
      return taken > 0 ? grow(block, taken) : [block]
    })
    if (coming > 0) blocks.push(...makeBlocks(coming))
    for (const block of blocks) if (block.size === 0) block.element.remove()
    this.#blocks = blocks.filter(({ size }) => size > 0)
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
    const { low, high, start, end } = this.#gap()
    this.#moveBlocks(low, high)
    this.#edgeBefore.show(this.#copies, start, Math.max(first, start), this.held)
    this.#edgeAfter.show(this.#copies, last < 0 ? 0 : last + 1, end, this.held)
  }

  /** Puts a copy back that was held. */
  putBack(index: number) {
    const copy = this.#copies[index]
    const place = this.#placeOf(index)
    if (!copy || !place) return copy?.remove()
    const following = this.#copies.slice(index + 1, index + LARGEST_BLOCK)
    place.insertBefore(copy, following.find(({ parentNode }) => parentNode === place) ?? null)
    hideFindable(place)
  }

  detach() {
    for (const layer of this.layers) layer.remove()
  }

  /** The blocks in which rows are rendered, and the rows of these blocks. */
  #gap() {
    if (this.#last < 0) return { low: this.#blocks.length, high: this.#blocks.length - 1, start: 0, end: 0 }
    const { block: low, start } = this.#blockOf(this.#first)
    const { block: high, end } = this.#blockOf(this.#last)
    return { low, high, start, end }
  }

  #blockOf(copy: number) {
    let start = 0
    for (const [block, { size }] of this.#blocks.entries()) {
      if (copy < start + size) return { block, start, end: start + size }
      start += size
    }
    return { block: this.#blocks.length, start, end: start }
  }

  #moveBlocks(low: number, high: number) {
    let start = 0
    const blocks = this.#blocks.map(block => {
      const from = start
      start += block.size
      return { block, from }
    })
    let next = this.#edgeBefore.element
    for (const { block, from } of blocks.slice(0, low).toReversed()) {
      const isInPlace = next.previousSibling === block.element
      if (!isInPlace || !block.isFilled) this.#fill(block, from)
      if (!isInPlace) next.before(block.element)
      next = block.element
    }
    let previous = this.#edgeAfter.element
    for (const { block, from } of blocks.slice(high + 1)) {
      const isInPlace = previous.nextSibling === block.element
      if (!isInPlace || !block.isFilled) this.#fill(block, from)
      if (!isInPlace) previous.after(block.element)
      previous = block.element
    }
    for (const { block } of blocks.slice(low, high + 1)) block.element.remove()
  }

  #fill(block: Block, from: number) {
    const copies = this.#copies.slice(from, from + block.size).filter(copy => copy !== this.held)
    if (!block.isFilled || block.element.childElementCount !== copies.length) block.element.append(...copies)
    block.isFilled = true
    hideFindable(block.element)
  }

  #placeOf(index: number): HTMLElement | undefined {
    const { low, high } = this.#gap()
    const { block } = this.#blockOf(index)
    if (block < low || block > high) return this.#blocks[block]?.element
    if (index < this.#first) return this.#edgeBefore.element
    return index > this.#last ? this.#edgeAfter.element : undefined
  }
}

type Block = { readonly element: HTMLElement; size: number; isFilled: boolean }

function makeBlocks(size: number): readonly Block[] {
  return Array.from({ length: Math.ceil(size / BLOCK_SIZE) }, (_, index) => ({
    element: findableElement(),
    size: Math.min(BLOCK_SIZE, size - index * BLOCK_SIZE),
    isFilled: false,
  }))
}

/** Takes more copies into a block, or as many blocks as they need. */
function grow(block: Block, more: number): readonly Block[] {
  const size = block.size + more
  if (size > LARGEST_BLOCK) {
    block.element.remove()
    return makeBlocks(size)
  }
  block.size = size
  block.isFilled = false
  return [block]
}

/** The copies between a whole block and the rendered rows. */
class Edge {
  readonly element = findableElement()
  #from = 0
  #to = 0

  clear() {
    this.element.replaceChildren()
    this.#from = 0
    this.#to = 0
  }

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
