import type { ComponentInstance } from './component-instance.ts'
import type { ComponentContext, OptionKinds, OptionsListener, OptionValues } from './declaration.ts'
import { elementOf } from '../parts/part-lookups.ts'
import { type Part, partKey, type PartProps } from '../parts/part.ts'
import type { Store } from '../state/store.ts'

const NOBODY: readonly never[] = []

/** What the api of an instance is made from. */
export class InstanceContext<S extends object, Api extends object> implements ComponentContext<OptionKinds, S> {
  readonly id: string
  readonly store: Store<S>
  optionsListeners: readonly OptionsListener<OptionKinds, S>[] = NOBODY
  destroyCallbacks: readonly (() => void)[] = NOBODY
  readonly #instance: ComponentInstance<S, Api>

  constructor(instance: ComponentInstance<S, Api>) {
    this.id = instance.id
    this.store = instance.store
    this.#instance = instance
  }

  get label(): string {
    return this.#instance.declaration.label ?? this.#instance.name
  }

  options(): OptionValues<OptionKinds> {
    return this.#instance.options
  }

  onOptions(listener: OptionsListener<OptionKinds, S>) {
    this.optionsListeners = [...this.optionsListeners, listener]
  }

  onDestroy(callback: () => void) {
    this.destroyCallbacks = [...this.destroyCallbacks, callback]
  }

  parts(): readonly Part[] {
    return this.#instance.owner.parts.list()
  }

  element(slot: string, key?: string): HTMLElement | undefined {
    return elementOf(this.#instance.owner, slot, key)
  }

  props(slot: string, key = ''): PartProps {
    const around = this.#instance.around?.[slot]
    if (around && partKey(around) === key) return around
    return this.#instance.owner.parts.get(slot, key)?.props ?? {}
  }
}
