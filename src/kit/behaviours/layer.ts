/** What every open popup puts on the page's layer stack. */
export type Layer = {
  /** The layer that this one was opened from. */
  readonly parent: Layer | undefined
  /** A later push has a higher order. */
  order: number
  readonly active: boolean
  /** Closed, but still shown while its exit transition runs. */
  readonly exiting: boolean
  /** A press outside is consumed: nothing below gets its click. */
  modal: boolean
  /** Keyboard shortcuts of the page below are off. */
  blocking: boolean
  /** Whether a press outside dismisses as the pointer goes down, or when it is released outside. */
  readonly outsidePress: 'pointerdown' | 'click'
  /** An outside press that dismisses this layer dismisses nothing below it. */
  readonly shield: boolean
  /** The name and the instance id of the component that owns the popup. */
  readonly component: string
  readonly id: string
  readonly el: HTMLElement
  /** Whether the node lies inside the element that the popup put into the top layer. */
  covers(node: Node): boolean
  /** Whether the node counts as inside: the popup, its trigger, what the component adds. */
  contains(node: Node, event?: Event): boolean
  /** Whether the point lies on the backdrop and outside the popup. */
  overBackdrop(x: number, y: number): boolean
  /** Where focus returns when the layer closes. */
  returnTarget(): HTMLElement | undefined
  onOutsidePress(event: Event): void
  takesEscape?(): boolean
  onEscape?(event: KeyboardEvent): void
  /** Told when the window loses focus. */
  onBlur?(event: Event): void
  /** There while the layer keeps the page inert: spares one more element, until the result is called. */
  keep?(element: HTMLElement): () => void
}
