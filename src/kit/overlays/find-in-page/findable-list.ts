/** What the text mirror needs to know of a list that renders only the rows near its visible part. */
export type FindableList = {
  readonly count: () => number
  /** What tells a row from others, wherever it moves; without it each is told by its place. */
  readonly key?: (index: number) => string | number
  /** The texts of a row that can be found. */
  readonly pieces: (index: number) => readonly string[]
  readonly horizontal: () => boolean
  readonly scroller: () => HTMLElement | undefined
  /** The rendered rows. */
  readonly items: () => readonly { readonly index: number }[]
  /** The first and the last row of the rendered part; both are -1 when it is empty. */
  readonly range: () => readonly [first: number, last: number]
  /** The elements of rendered rows, and in them the places for each piece of text, by index. */
  readonly elements: ReadonlyMap<number, HTMLElement>
  readonly slots: ReadonlyMap<number, readonly (FindableSlot | undefined)[]>
  /** Where the row is, or would be, from the start of what the list shows. */
  readonly place: (index: number) => { readonly start: number; readonly size: number }
  /** Scrolls to the row and renders it. */
  readonly reveal: (index: number) => void
}
export type FindableSlot = { readonly el: HTMLElement }
