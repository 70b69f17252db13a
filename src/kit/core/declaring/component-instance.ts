import { withSource, type ChangeSource } from '../state/change-source.ts'
import { withoutCommits } from '../state/change.ts'
import { InstanceContext } from './component-context.ts'
import { serveController } from './controller.ts'
import type { DeclaredBehavior, OptionKinds, OptionValues, SlotSpecs } from './declaration.ts'
import { type DeclaredSlots, declareSlots } from './declared-slots.ts'
import { keyOfValue } from '../state/key-of-value.ts'
import { LifecycleScope, startWhenMade, stopInstance } from './lifecycle.ts'
import { PartOwner } from '../parts/part-owner.ts'
import type { Part, PartProps } from '../parts/part.ts'
import { changedKeys, createStore, overlaid, type Store, type StoreListener } from '../state/store.ts'

type Options = OptionValues<OptionKinds>

/** A declaration with what its instances share. */
export type Blueprint<S extends object, Api extends object> = {
  readonly declaration: DeclaredBehavior<S, Api>
  readonly slots: DeclaredSlots
  readonly live: ReadonlySet<string> | undefined
  /** Some parts are identified by a value. */
  readonly isKeyed: boolean
}

/** Slots that a component takes on only when one of them is first used. */
export type ComponentExtension<Api = unknown> = {
  readonly slots: SlotSpecs
  extend?(api: Api): void
}

/** The properties of the parts that enclose another one, by slot. */
export type PartsAround = { readonly [slot: string]: PartProps }

/** One living component: its state, its parts and its api. */
export class ComponentInstance<S extends object = object, Api extends object = object> {
  readonly id: string
  readonly declaration: DeclaredBehavior<S, Api>
  readonly store: Store<S>
  readonly owner: PartOwner<S, Api>
  readonly scope = new LifecycleScope()
  options: Options
  /** An element that the page shows for the instance. */
  element: Element | undefined = undefined
  /** How the agent layer knows the instance. */
  reference: WeakRef<ComponentInstance> | undefined = undefined
  unregister: (() => void) | undefined = undefined
  /** The parts around the one that is being rendered. */
  around: PartsAround | undefined = undefined
  readonly #blueprint: Blueprint<S, Api>
  /** There once the instance has an api. */
  #context: InstanceContext<S, Api> | undefined
  #extensions: Set<ComponentExtension<Api>> | undefined
  /** Element setups that wait for the api. */
  binds: Set<() => void> | undefined = undefined
  #isWaking = false
  #isDestroyed = false

  constructor(blueprint: Blueprint<S, Api>, options: Options & { readonly id: string }) {
    const { declaration, slots, live } = blueprint
    this.#blueprint = blueprint
    this.id = options.id
    this.declaration = declaration
    this.options = options
    this.store = createStore(overlaid(declaration.state(options), declaration.sync?.(options) ?? {}), live)
    this.owner = new PartOwner(options.id, declaration.name, this.store, slots)
    if (declaration.asleep?.(options)) this.owner.sleep = this
    else this.#makeApi()
    startWhenMade(this)
  }

  get name() {
    return this.declaration.name
  }

  /** Reading it wakes a sleeping instance. */
  get api(): Api {
    return this.owner.api
  }

  get(): S {
    return this.store.get()
  }

  subscribe(listener: StoreListener): () => void {
    return this.store.subscribe(listener)
  }

  /** Finds or makes a part; `peek` leaves the props of an existing one alone. */
  part(slot: string, props: PartProps = {}, peek = false): Part {
    return this.owner.part(slot, props, peek)
  }

  /** The key of the part that stands for the value. */
  keyOf(value: unknown): string {
    const { internal }: KeyedApi = this.api
    return (internal?.keyOf ?? keyOfValue)(value)
  }

  /** Takes the extension's slots on, once; this wakes the instance. */
  use(extension: ComponentExtension<Api>) {
    const extensions = (this.#extensions ??= new Set())
    if (extensions.has(extension)) return
    extensions.add(extension)
    this.owner.slots = new Map([...this.owner.slots, ...declareSlots(this.name, extension.slots)])
    const { api } = this
    extension.extend?.(api)
  }

  /** The state that these options would give, or nothing when they change none. */
  preview(options: Options): S | undefined {
    const { raw } = this.store
    const derived = this.#derive(options, raw)
    return derived && changedKeys(raw, derived).length > 0 ? { ...raw, ...derived } : undefined
  }

  /** Whether state keys are derived beyond what `sync` gives. */
  get derives(): boolean {
    return this.store.derivations !== undefined
  }

  /** Runs the function as if the state were this one, with the given parts around. */
  view<T>(state: S, fn: () => T, around?: PartsAround): T {
    const outer = this.around
    this.around = around
    try {
      return this.store.view(state, fn)
    } finally {
      this.around = outer
    }
  }

  setOptions(options: Options) {
    const { store, owner, declaration } = this
    const { raw } = store
    this.options = options.id === this.id ? options : { ...options, id: this.id }
    if (owner.sleep && !declaration.asleep?.(this.options)) this.wake()
    let derived = this.#derive(this.options, raw)
    let source: ChangeSource | undefined
    for (const listener of this.#context?.optionsListeners ?? []) source = listener(this.options, derived) ?? source
    if (store.raw !== raw) derived = this.#derive(this.options, store.raw)
    if (!derived) return
    const partial = derived
    if (source) withSource(source, () => store.set(partial, true))
    else store.set(partial, true)
  }

  startState(options: Options): S {
    return this.declaration.state({ ...options, id: this.id })
  }

  /** Shows what the options give without a write for each change of theirs. */
  follow(getOptions: () => Options): () => Partial<S> | undefined {
    const { store } = this
    let options: Options | undefined
    let raw: S | undefined
    let derived: Partial<S> | undefined
    const derivation = () => {
      if (this.#isDestroyed) return derived
      const next = getOptions()
      if (next === options && store.raw === raw) return derived
      options = next
      raw = store.raw
      derived = this.#derive(options, raw)
      return derived
    }
    store.follow(derivation)
    return derivation
  }

  destroy() {
    if (this.#isDestroyed) return
    this.#isDestroyed = true
    stopInstance(this)
    this.scope.end()
    withoutCommits(() => this.#context?.destroyCallbacks.forEach(callback => callback()))
  }

  #derive(options: Options, state: S): Partial<S> | undefined {
    let derived = this.declaration.sync?.(options)
    for (const derive of this.store.derivations ?? []) derived = derive(derived, state, options)
    return derived
  }

  wake() {
    const { owner } = this
    if (!owner.sleep || this.#isWaking) return
    this.#isWaking = true
    try {
      this.#makeApi()
    } finally {
      this.#isWaking = false
    }
    owner.sleep = undefined
    this.binds?.forEach(bind => bind())
    this.binds = undefined
  }

  #makeApi() {
    const context = new InstanceContext(this)
    this.#context = context
    this.scope.collect(() => {
      const api = this.declaration.api(context)
      if (this.#blueprint.isKeyed) addKeyOf(api)
      this.owner.awake(api)
      if (this.declaration.options?.controller) serveController(context, api)
    })
  }
}

type KeyedApi = { internal?: { keyOf?: (value: unknown) => string } }

function addKeyOf(api: KeyedApi) {
  const internal = (api.internal ??= {})
  internal.keyOf ??= keyOfValue
}
