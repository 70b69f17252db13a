import { queueFlush } from '#kit/core/state/flush-queue.ts'
import type { Lenient } from '#kit/core/declaring/lenient.ts'
import type { Store } from '#kit/core/state/store.ts'

type Patch = Lenient<[partial: object], void>

const batches = new Map<Store, Patch[]>()

/** Writes what the patches of this turn fill in at once, so that many parts that bind together cause one change. */
export function batchSet<S extends object>(store: Store<S>, patch: (partial: Partial<S>) => void) {
  const lenient: Patch = patch
  const batch = batches.get(store)
  if (batch) return void batch.push(lenient)
  const patches = [lenient]
  batches.set(store, patches)
  queueFlush(() => {
    batches.delete(store)
    const partial = {}
    for (const fill of patches) fill(partial)
    store.set(partial)
  })
}

type Flags<Key extends string> = { [flag in Key]: boolean | null }

/** Sets a flag of the state until the result is called. With `now` it doesn't wait for the end of the turn. */
export function holdFlag<Key extends string>(
  store: Store<Flags<Key>>,
  key: Key,
  { now = false }: { readonly now?: boolean } = {},
): () => void {
  const write = (value: boolean) => {
    const patch = (partial: Partial<Flags<Key>>) => {
      partial[key] = value
    }
    if (!now) return batchSet(store, patch)
    const partial: Partial<Flags<Key>> = {}
    patch(partial)
    store.set(partial)
  }
  write(true)
  return () => write(false)
}

/** Settles a flag that is still null, once the parts that may set it had their chance to bind. */
export function falseIfUnset<Key extends string>(store: Store<Flags<Key>>, key: Key) {
  batchSet(store, partial => {
    if (store.get()[key] === null && !(key in partial)) partial[key] = false
  })
}

/** Appends to a list of the state; the result takes one such value out again. */
export function addToListKey<Key extends string, Value>(
  store: Store<{ [list in Key]: readonly Value[] }>,
  key: Key,
  value: Value,
): () => void {
  let isAdded = false
  let isRemoved = false
  const change = (next: (list: readonly Value[]) => readonly Value[]) =>
    batchSet(store, partial => {
      partial[key] = next(partial[key] ?? store.get()[key])
    })
  change(list => {
    isAdded = !isRemoved
    return isAdded ? [...list, value] : list
  })
  return () => {
    if (isRemoved) return
    isRemoved = true
    if (isAdded) change(list => list.toSpliced(list.indexOf(value), list.includes(value) ? 1 : 0))
  }
}
