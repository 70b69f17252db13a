import type { DeclaredSlot } from '../declaring/declared-slots.ts'
import type { PagePart } from '../react/page-part.ts'
import type { PartHandlers } from './part-handlers.ts'
import type { PartOwner } from './part-owner.ts'
import type { Store } from '../state/store.ts'

/** Properties that the page passed to a part. */
export type PartProps = { readonly [name: string]: unknown }

/** What the functions that describe a part read, besides the state. */
export type AttrView<Props = PartProps, Api = unknown> = {
  /** The id of the component's instance. */
  readonly id: string
  readonly key: string
  readonly props: Props
  /** Reading it wakes a sleeping instance. */
  readonly api: Api
}

/** What a part's handlers get beside the event. */
export type PartView<Props = PartProps, Api = unknown, S extends object = object> = AttrView<Props, Api> & {
  readonly el: HTMLElement | undefined
  readonly store: Store<S>
}

/** Attributes of an element; nothing means "not set". `style` is CSS text. */
export type Attributes = { readonly [name: string]: string | null | undefined }

/** One rendered piece of an instance: its root, a trigger, an item. */
export class Part<Props extends PartProps = PartProps, Api = unknown, S extends object = object> {
  readonly owner: PartOwner<S, Api>
  readonly slot: string
  readonly key: string
  readonly declared: DeclaredSlot
  props: Props
  el: HTMLElement | undefined = undefined
  /** Where the part stands among those of the instance, in the order in which their elements were last attached. */
  rank = 0
  previous: Part | undefined = undefined
  next: Part | undefined = undefined
  /** How many bindings and subscriptions hold the part. */
  leases = 0
  dropped = true
  /** Ends the binding that the part's element came with. */
  unbind: (() => void) | undefined = undefined
  /** The id that the kit makes for the element, and the one that the page gave it instead. */
  madeId: string | undefined = undefined
  ownId: string | undefined = undefined
  handlers: PartHandlers | undefined = undefined
  /** What the page binding keeps with the part. */
  page: PagePart | undefined = undefined
  propsListeners: Set<() => void> | undefined = undefined
  #view: PartAttrView<Props, Api> | undefined = undefined

  constructor(owner: PartOwner<S, Api>, slot: string, key: string, props: Props) {
    this.owner = owner
    this.slot = slot
    this.key = key
    this.declared = owner.slot(slot)
    this.props = props
  }

  get id() {
    return this.owner.id
  }
  get store() {
    return this.owner.store
  }
  get api() {
    return this.owner.api
  }

  view(props: Props): PartAttrView<Props, Api> {
    if (this.#view?.props !== props) this.#view = new PartAttrView<Props, Api>(this, props)
    return this.#view
  }

  setProps(props: Props) {
    if (props === this.props) return
    this.props = props
    this.propsListeners?.forEach(listener => listener())
  }
}

export class PartAttrView<Props extends PartProps, Api> implements AttrView<Props, Api> {
  readonly part: Part<Props, Api>
  readonly props: Props

  constructor(part: Part<Props, Api>, props: Props) {
    this.part = part
    this.props = props
  }

  get id() {
    return this.part.owner.id
  }
  get key() {
    return this.part.key
  }
  get api() {
    return this.part.owner.api
  }
}

/** What identifies a part among those of its slot. */
export function partKey(props: PartProps): string {
  const { id, value }: { id?: string | null; value?: string | number | null } = props
  return String(id ?? value ?? '')
}

export const attrView = (part: Part, props: PartProps = part.props): AttrView => part.view(props)

/** Calls the listener whenever the part's `props` are replaced. */
export function onPartProps(part: Part, listener: () => void): () => void {
  const listeners = (part.propsListeners ??= new Set())
  const own = () => listener()
  listeners.add(own)
  return () => {
    listeners.delete(own)
  }
}
