/** Told inside `set`: whether only live keys changed, whether the write was quiet, and which keys changed. */
export type StoreListener = (liveOnly: boolean, quiet: boolean, changed: readonly string[]) => void
export type StoreFanout = (
  changed: readonly string[],
  previous: Readonly<Record<string, unknown>>,
  liveOnly: boolean,
  quiet: boolean,
) => void

/** The state of one component: an object that is replaced, never changed. */
export type Store<S extends object = object> = {
  get(): S
  /** Quiet writes are those that only bring the state in step with the options. */
  set(partial: Partial<S>, quiet?: boolean): void
  subscribe(listener: StoreListener): () => void
  /** The one listener that also learns the previous state. */
  setFanout(listener: StoreFanout): void
  /** Shows the keys that the derivation gives as if they were written, until a write makes them real. */
  follow(derivation: () => Partial<S> | undefined): void
  /** Runs the function with `get` answering the given state. */
  view<T>(state: S, fn: () => T): T
}
