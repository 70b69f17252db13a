import { createListeners, type Listeners } from '#src/lib/listeners.ts'
import { createFlushQueue } from './flush-queue.ts'
import type { Lenient } from '../declaring/lenient.ts'

/** Told inside `set`: whether only live keys changed, whether the write was quiet, and which keys changed. */
export type StoreListener = (liveOnly: boolean, quiet: boolean, changed: readonly string[]) => void
export type StoreFanout = (changed: readonly string[], previous: object, liveOnly: boolean, quiet: boolean) => void
/** Adds the keys that it derives to those that an options change has given so far. */
export type Derivation<S extends object> = Lenient<
  [derived: Partial<S> | undefined, state: S, options: object],
  Partial<S> | undefined
>
type StoreListeners = Listeners<Parameters<StoreListener>>

const NO_KEYS: readonly string[] = []

/** The state of one component: an object that is replaced, never changed. */
export class Store<S extends object = object> {
  /** The state without views and followed options. */
  raw: S
  /** Rises with every change that parts must render. */
  renders = 0
  /** Rises with every change that doesn't merely follow the options. */
  writes = 0
  /** Who hears of every change, after the other listeners, and who passes over changes of the named keys alone. */
  late: StoreListeners | undefined
  skipping: Map<ReadonlySet<string>, StoreListeners> | undefined
  /** What follows from the options or from other keys, in the order of registration. */
  derivations: Derivation<S>[] | undefined
  #live: ReadonlySet<string> | undefined
  #listeners: StoreListeners | undefined
  #fanout: StoreFanout | undefined
  #viewed: S | undefined
  #derivation: (() => Partial<S> | undefined) | undefined
  #deriving = false
  #followed: { readonly raw: S; readonly derived: Partial<S>; readonly state: S } | undefined

  constructor(state: S, live?: ReadonlySet<string>) {
    this.raw = state
    this.#live = live
  }

  get(): S {
    if (this.#viewed) return this.#viewed
    return this.#derivation && !this.#deriving ? this.#follow(this.#derivation) : this.raw
  }

  /** Quiet writes only bring the state in step with the options. */
  set(partial: Partial<S>, quiet = false) {
    if (this.#derivation && !quiet && !this.#deriving) this.#settle(this.#derivation, partial)
    const previous = this.raw
    const changed = changedKeys(previous, partial)
    if (changed.length === 0) return
    this.raw = { ...previous, ...partial }
    const live = this.#live
    this.#notify(changed, previous, live !== undefined && changed.every(key => live.has(key)), quiet)
  }

  subscribe(listener: StoreListener): () => void {
    this.#listeners ??= createListeners()
    return this.#listeners.add(listener)
  }

  /** The one listener that also learns the previous state; called last. */
  setFanout(fanout: StoreFanout) {
    this.#fanout = fanout
  }

  /** Shows the derived keys as if they were written, until a write makes them real. */
  follow(derivation: () => Partial<S> | undefined) {
    this.#derivation = derivation
  }

  /** Runs the function with `get` answering the given state. */
  view<T>(state: S, fn: () => T): T {
    const outer = this.#viewed
    this.#viewed = state
    try {
      return fn()
    } finally {
      this.#viewed = outer
    }
  }

  touch() {
    this.#notify(NO_KEYS, this.raw, false, false)
  }

  #notify(changed: readonly string[], previous: S, liveOnly: boolean, quiet: boolean) {
    if (!liveOnly) this.renders++
    if (!quiet) this.writes++
    this.#listeners?.tell(liveOnly, quiet, changed)
    this.late?.tell(liveOnly, quiet, changed)
    this.skipping?.forEach((listeners, named) => {
      if (changed.length === 0 || changed.some(key => !named.has(key))) listeners.tell(liveOnly, quiet, changed)
    })
    this.#fanout?.(changed, previous, liveOnly, quiet)
  }

  #follow(derivation: () => Partial<S> | undefined): S {
    const { raw } = this
    const derived = this.#derive(derivation)
    if (!derived) return raw
    if (this.#followed?.raw !== raw || this.#followed.derived !== derived) {
      this.#followed = { raw, derived, state: overlaid(raw, derived) }
    }
    return this.#followed.state
  }

  #derive(derivation: () => Partial<S> | undefined) {
    this.#deriving = true
    try {
      return derivation()
    } finally {
      this.#deriving = false
    }
  }

  /** What the derivation shows becomes real state before somebody writes on top of it. */
  #settle(derivation: () => Partial<S> | undefined, partial: Partial<S>) {
    const derived = this.#derive(derivation)
    if (!derived) return
    const shown = { ...derived }
    for (const key in partial) delete shown[key]
    this.set(shown, true)
  }
}

export const createStore = <S extends object>(state: S, live?: ReadonlySet<string>) => new Store(state, live)

/** Tells every listener, as if every key had changed. */
export const touchStore = (store: Store) => store.touch()

/** Touches the store at the end of the turn, once. */
export function queueTouch(store: Store) {
  if (touched.has(store)) return
  touched.add(store)
  queueTouched(store)
}

const touched = new Set<Store>()
const queueTouched = createFlushQueue<Store>(store => {
  touched.delete(store)
  store.touch()
})

export const renderCount = (store: Store) => store.renders

/** Listens to the changes that include a key which isn't named. */
export function subscribeSkipping(store: Store, named: ReadonlySet<string>, listener: StoreListener): () => void {
  if (named.size === 0) {
    store.late ??= createListeners()
    return store.late.add(listener)
  }
  store.skipping ??= new Map()
  const listeners = store.skipping.get(named) ?? createListeners()
  store.skipping.set(named, listeners)
  return listeners.add(listener)
}

/** Identical values, and lists whose elements are. */
export function sameValue(a: unknown, b: unknown): boolean {
  if (Object.is(a, b)) return true
  if (!Array.isArray(a) || !Array.isArray(b) || a.length !== b.length) return false
  return a.every((element, index) => Object.is(element, b[index]))
}

export const valueAt = (state: object, key: string): unknown => (state as Record<string, unknown>)[key]

export function changedKeys(state: object, partial: object): readonly string[] {
  let changed = NO_KEYS
  for (const key in partial) {
    if (!sameValue(valueAt(partial, key), valueAt(state, key))) changed = changed.length > 0 ? [...changed, key] : [key]
  }
  return changed
}

/** The state with the values that differ; the state itself when none does. */
export function overlaid<S extends object>(state: S, partial: Partial<S>): S {
  const changed = changedKeys(state, partial)
  if (changed.length === 0) return state
  return { ...state, ...Object.fromEntries(changed.map(key => [key, valueAt(partial, key)])) }
}
