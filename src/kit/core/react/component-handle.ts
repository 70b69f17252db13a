import type { PartsAround } from '../declaring/component-instance.ts'
import type { AnyFactory, ApiOf, StateOf } from '../declaring/define-component.ts'
import type { PendingOptions } from './pending-options.ts'

/** What the parts of a component find above them. */
export type PartScope = { readonly handle: ComponentHandle; readonly around: PartsAround }

export const NOTHING_AROUND: PartsAround = {}

/** A component instance as a render of the page sees it; the parts right inside it find the handle itself. */
export class ComponentHandle<F extends AnyFactory = AnyFactory> implements PartScope {
  readonly primitive: F
  readonly instance: ReturnType<F>
  readonly pending: PendingOptions | undefined

  constructor(primitive: F, instance: ReturnType<F>, pending?: PendingOptions) {
    this.primitive = primitive
    this.instance = instance
    this.pending = pending
  }

  get handle() {
    return this
  }
  get around() {
    return NOTHING_AROUND
  }

  /** The state to render with: options that the page just gave count before they are applied. */
  get state(): StateOf<F> {
    return (this.pending?.state ?? this.instance.get()) as StateOf<F>
  }

  /** Reading it wakes a sleeping instance. */
  get api(): ApiOf<F> {
    return this.instance.api
  }
}
