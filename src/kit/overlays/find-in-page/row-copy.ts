/** An element that nobody sees, but in which the browser's search finds text. */
export function findableElement(): HTMLElement {
  const element = document.createElement('div')
  hideFindable(element)
  return element
}

/** The browser takes the attribute away when it finds something inside. */
export function hideFindable(element: HTMLElement) {
  if (element.getAttribute('hidden') !== 'until-found') element.setAttribute('hidden', 'until-found')
}

/** The searchable text of one row. Pieces that the rendered row shows lie there, so that each is in the page once. */
export class RowCopy {
  readonly key: string | number
  readonly element = findableElement()
  #pieces: readonly Text[] = []
  /** Spaces between the pieces; each follows the piece of its number. */
  #spaces: readonly Text[] = []

  constructor(key: string | number, pieces: readonly string[]) {
    this.key = key
    this.#fill(pieces)
  }

  /** Takes new texts; gives whether they need new places. */
  update(pieces: readonly string[]): boolean {
    if (pieces.length !== this.#pieces.length) {
      this.#pieces.forEach(text => text.remove())
      this.#fill(pieces)
      return true
    }
    for (const [index, text] of this.#pieces.entries()) {
      const next = pieces[index] ?? ''
      if (text.data !== next) text.data = next
    }
    return false
  }

  lend(piece: number, to: HTMLElement) {
    const text = this.#pieces[piece]
    if (text && text.parentNode !== to) to.replaceChildren(text)
  }

  /** Takes a piece back, unless another element has it by now. */
  takeBack(piece: number, from: HTMLElement) {
    const text = this.#pieces[piece]
    if (text && (!text.parentNode || from.contains(text))) {
      this.element.insertBefore(text, this.#spaces[piece] ?? null)
    }
  }

  #fill(pieces: readonly string[]) {
    this.#pieces = pieces.map(piece => document.createTextNode(piece))
    this.#spaces = pieces.slice(1).map(() => document.createTextNode(' '))
    this.element.replaceChildren(...this.#pieces.flatMap((piece, index) => [piece, this.#spaces[index] ?? '']))
  }
}
