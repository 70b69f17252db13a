import { bindPart } from '../parts/bind-part.ts'
import { deepEqualValues, shallowEqual } from '../state/equality.ts'
import { createFlushQueue } from '../state/flush-queue.ts'
import { frameworkEvents } from './framework-events.ts'
import type { AnyProps } from './merge-props.ts'
import { mustRender, type PartRender } from './part-render.ts'
import type { Part, PartProps } from '../parts/part.ts'
import { queueTouch } from '../state/store.ts'

const NO_ELEMENTS: readonly HTMLElement[] = []
const REACT = { by: 'framework', attaches: frameworkEvents } as const

/** What the page keeps with a part that it renders. */
export class PagePart {
  /** React's reference to the element: always the same, so that React attaches an element once. */
  readonly reference: (element: HTMLElement | null) => (() => void) | void
  /** React's handlers, made once. */
  handlers: AnyProps | undefined = undefined
  /** The newest render, and the newest that reached the page. */
  noted: PartRender | undefined = undefined
  shown: PartRender | undefined = undefined
  readonly #part: Part
  /** How many components render the part: two, for an item that two groups of a list show. */
  #uses = 0
  /** The newest element that React gave the part, and the others that it still has. */
  #element: HTMLElement | undefined = undefined
  #others: readonly HTMLElement[] = NO_ELEMENTS
  #unbind: (() => void) | undefined = undefined

  constructor(part: Part) {
    this.#part = part
    this.reference = element => {
      // Code that passes the reference on may still call it with null.
      if (!element) return this.#giveUp(this.#element)
      if (this.#element && this.#element !== element) this.#others = [...this.#others, this.#element]
      this.#element = element
      this.#attach(element)
      return () => this.#giveUp(element)
    }
  }

  /** The render reached the page. Gives whether it is outdated already. */
  show(render: PartRender): boolean {
    const part = this.#part
    this.#adopt(render)
    this.shown = render
    const { instance } = render.handle
    if (part.el && !instance.element?.isConnected) instance.element = part.el
    const { raw, renders } = part.store
    const isCurrent = render.preview
      ? render.preview.appliedState === raw
      : render.raw === raw && render.renders === renders
    if (!isCurrent) return mustRender(render, true)
    render.renders = renders
    return false
  }

  /** Whether a change of the state concerns what the page shows. */
  isOutdated(): boolean {
    // The render that brings these options is about to check itself.
    if (this.noted?.handle.pending?.isApplying) return false
    // Each of several components asks, and the first answer must not satisfy the others.
    return !this.shown || mustRender(this.shown, this.#uses > 1)
  }

  enter() {
    this.#uses++
  }

  leave() {
    this.#uses--
    this.shown = undefined
    // An element that React took away is waiting already.
    if (this.#element) queueDetach(this)
  }

  detach() {
    // An element that stands for the part without a render of it stays until React takes it away.
    if (this.#element && (this.#uses > 0 || !this.noted)) return this.#attach(this.#element)
    this.#unbind?.()
    this.#unbind = undefined
  }

  #giveUp(element: HTMLElement | undefined) {
    if (element === this.#element) this.#element = this.#others.at(-1)
    if (this.#others.length > 0) {
      this.#others = this.#others.filter(other => other !== element && other !== this.#element)
    }
    givenUp.push(this)
    byElement = undefined
    queueDetach(this)
  }

  #attach(element: HTMLElement) {
    if (this.#unbind && this.#part.el === element) return
    this.#unbind?.()
    this.#unbind = undefined
    // The last part's clean-up would take away what this one sets up.
    if (givenUp.length > 0) {
      byElement ??= Map.groupBy(givenUp, page => page.#part.el)
      for (const page of byElement.get(element) ?? []) if (page.#part.id === this.#part.id) page.detach()
    }
    if (this.noted) this.#adopt(this.noted)
    this.#unbind = bindPart(this.#part, element, REACT)
  }

  /** Element setups and handlers see the options and properties that the part is rendered with. */
  #adopt({ handle, props }: PartRender) {
    const part = this.#part
    handle.pending?.apply()
    if (props === part.props) return
    // Other parts may show what this one is given.
    if (differInContent(part.props, props)) queueTouch(part.store)
    part.setProps(props)
  }
}

/** Pages write functions, objects and lists anew for each render. */
const differInContent = (a: PartProps, b: PartProps) =>
  !shallowEqual(a, b, (name, value) => typeof value !== 'function' && !deepEqualValues(a[name], b[name]))

export const pagePart = (part: Part): PagePart => (part.page ??= new PagePart(part))

/** Parts that React took their elements away from in this turn; sorted only when others get elements meanwhile. */
let givenUp: PagePart[] = []
let byElement: ReadonlyMap<HTMLElement | undefined, readonly PagePart[]> | undefined

/** An element may only be moving, or strict mode taking everything apart and together again. */
const queueDetach = createFlushQueue<PagePart>(page => {
  if (givenUp.length > 0) givenUp = []
  byElement = undefined
  page.detach()
})
