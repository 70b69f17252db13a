import type { ComponentHandle } from './component-handle.ts'
import type { ComponentInstance } from '../declaring/component-instance.ts'
import type { AnyProps } from './merge-props.ts'

const owners = new WeakMap<object, ComponentHandle>()
let hasOwners = false

/** Marks a value as the handle's: a component that gets it as an option is rendered in step with that handle. */
export function markOuter<T extends object>(handle: ComponentHandle, value: T): T {
  hasOwners = true
  owners.set(value, handle)
  return value
}

const NONE: readonly ComponentHandle[] = []

/** The handles whose values the options hold. */
export function outerHandles(options: AnyProps): readonly ComponentHandle[] {
  if (!hasOwners) return NONE
  return Object.values(options).flatMap(value => (value instanceof Object ? (owners.get(value) ?? []) : []))
}

/** Runs the function with the outer components' states as their parts are being rendered. */
export const inStep = <T>(outers: readonly ComponentHandle[], fn: () => T): T =>
  outers.reduce<() => T>(
    (run, { instance, state }) =>
      () =>
        instance.view(state, run),
    fn,
  )()

/** New options, between the render that brings them and the moment when it reaches the page. */
export class PendingOptions {
  isApplied = false
  /** Parts rendered with the options needn't hear of what applying them changes. */
  isApplying = false
  /** The raw state that the options led to; nothing when something else changed with them. */
  appliedState: object | undefined = undefined
  readonly #instance: ComponentInstance
  readonly #options: AnyProps
  readonly #outers: readonly ComponentHandle[]
  #base: object
  #state: object

  constructor(instance: ComponentInstance, options: AnyProps, outers: readonly ComponentHandle[], state: object) {
    this.#instance = instance
    this.#options = options
    this.#outers = outers
    this.#base = instance.store.raw
    this.#state = state
  }

  /** The state that the options will give, until they are applied. */
  get state(): object | undefined {
    if (this.isApplied) return undefined
    const { raw } = this.#instance.store
    if (raw !== this.#base) {
      this.#base = raw
      this.#state = inStep(this.#outers, () => this.#instance.preview(this.#options)) ?? raw
    }
    return this.#state
  }

  apply() {
    if (this.isApplied) return
    const { store } = this.#instance
    const { writes } = store
    const isExpected = store.raw === this.#base
    this.isApplied = true
    this.isApplying = true
    try {
      inStep(this.#outers, () => this.#instance.setOptions(this.#options))
    } finally {
      this.isApplying = false
    }
    if (isExpected && store.writes === writes) this.appliedState = store.raw
  }
}
