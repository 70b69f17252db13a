import { isPlainObject } from './equality.ts'
import type { Lenient } from '../declaring/lenient.ts'
import { type AttrView, attrView, type Part, type PartProps } from '../parts/part.ts'
import { type Store, type StoreListener, subscribeSkipping, valueAt } from './store.ts'

/** Which state changes render a part again. */
export type PartSelects<Key extends string = string> = {
  readonly keys: readonly Key[]
  readonly selection: (part: Part, props?: PartProps) => readonly Selected[]
  /** Changes exactly when the selected entries do. */
  readonly selectionSignature: (part: Part, props?: PartProps) => string
  readonly subscribe: (part: Part, listener: StoreListener, props?: PartProps) => () => void
}
type Selected = readonly [key: string, entries: readonly unknown[]]

type Entries<Props, Api> = readonly unknown[] | Lenient<[view: AttrView<Props, Api>], readonly unknown[]>
type Subscription = { readonly listener: StoreListener }
type Subscriptions = Set<Subscription>
/** Per state key and entry, written as text. */
type KeyedSelectors = Map<string, Map<string, Subscriptions>>

const keyedSelectors = new WeakMap<Store, KeyedSelectors>()

/**
 * Names state keys with the entries that the part shows: keys of an object, elements of a list, or the value itself.
 * Other entries don't concern the part, and with none the key never does. A key that isn't named always does.
 */
export function partSelects<Key extends string, Props extends PartProps, Api>(spec: {
  readonly [key in Key]: Entries<Props, Api>
}): PartSelects<Key> {
  const entriesOf: { readonly [key: string]: Entries<PartProps, unknown> } = spec
  const keys = Object.keys(spec) as Key[]
  const named = new Set<string>(keys)
  const isFixed = Object.values(entriesOf).every(entries => typeof entries !== 'function')
  let signature: string | undefined

  const selection = (part: Part, props?: PartProps) =>
    Object.entries(entriesOf).map(([key, entries]): Selected => {
      return [key, typeof entries === 'function' ? entries(attrView(part, props)) : entries]
    })
  return {
    keys,
    selection,
    selectionSignature: (part, props) => {
      if (!isFixed) return selection(part, props).map(signatureOf).join('')
      signature ??= selection(part).map(signatureOf).join('')
      return signature
    },
    subscribe: (part, listener, props) => {
      const subscription = { listener }
      const stops = [subscribeSkipping(part.store, named, listener)]
      for (const [key, entries] of selection(part, props)) {
        for (const entry of new Set(entries.map(String))) stops.push(select(part.store, key, entry, subscription))
      }
      return () => stops.forEach(stop => stop())
    },
  }
}

/** Listens to one entry of one state key, outside any part. */
export const subscribeEntry = (store: Store, key: string, entry: unknown, listener: StoreListener) =>
  select(store, key, String(entry), { listener })

function select(store: Store, key: string, entry: string, subscription: Subscription): () => void {
  const selectors = keyedSelectors.get(store) ?? startSelecting(store)
  const entries = selectors.get(key) ?? new Map<string, Subscriptions>()
  const listeners = entries.get(entry) ?? new Set()
  selectors.set(key, entries.set(entry, listeners.add(subscription)))
  return () => {
    listeners.delete(subscription)
    if (listeners.size === 0 && entries.get(entry) === listeners) entries.delete(entry)
    if (entries.size === 0 && selectors.get(key) === entries) selectors.delete(key)
  }
}

function startSelecting(store: Store) {
  const selectors: KeyedSelectors = new Map()
  keyedSelectors.set(store, selectors)
  store.setFanout((changed, previous, liveOnly, quiet) => {
    const due = new Map<Subscription, Subscriptions>()
    for (const key of changed) {
      const entries = selectors.get(key)
      if (!entries) continue
      for (const entry of diffEntries(valueAt(previous, key), valueAt(store.raw, key))) {
        const listeners = entries.get(String(entry))
        listeners?.forEach(subscription => due.set(subscription, listeners))
      }
    }
    for (const [subscription, listeners] of due) {
      if (listeners.has(subscription)) subscription.listener(liveOnly, quiet, changed)
    }
  })
  return selectors
}

/** The entries in which two values of a key differ; a missing one counts as empty beside a list or an object. */
function diffEntries(previous: unknown, next: unknown): readonly unknown[] {
  const a = previous ?? emptyLike(next) ?? previous
  const b = next ?? emptyLike(previous) ?? next
  if (Array.isArray(a) && Array.isArray(b)) return diffLists(a, b)
  if (!isPlainObject(a) || !isPlainObject(b)) return [a, b]
  const differing = Object.keys(a).filter(key => !Object.hasOwn(b, key) || !Object.is(a[key], b[key]))
  return differing.concat(Object.keys(b).filter(key => !Object.hasOwn(a, key)))
}

function emptyLike(value: unknown) {
  if (Array.isArray(value)) return []
  return isPlainObject(value) ? {} : undefined
}

/** All of both lists but what they have in common at the ends. */
function diffLists(a: readonly unknown[], b: readonly unknown[]): readonly unknown[] {
  const shorter = Math.min(a.length, b.length)
  let head = 0
  while (head < shorter && Object.is(a[head], b[head])) head++
  let tail = 0
  while (tail < shorter - head && Object.is(a[a.length - 1 - tail], b[b.length - 1 - tail])) tail++
  return [...a.slice(head, a.length - tail), ...b.slice(head, b.length - tail)]
}

const signatureOf = ([key, entries]: Selected) => `${key}:${entries.length}(${entries.map(entrySignature).join()})`

function entrySignature(entry: unknown): string {
  if (typeof entry === 'string') return `${entry.length}"${entry}`
  return typeof entry === 'object' && entry !== null ? 'other' : String(entry)
}
