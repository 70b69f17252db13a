import { sameValue, type Store } from '#kit/core/state/store.ts'
import { asList, emptyValue } from './list-value.ts'

type Restoring = {
  readonly value: unknown
  /** By position, the saved keys whose items haven't been there yet. */
  readonly unmatched: ReadonlyMap<number, string>
}

export type ValueRestore = {
  /** Brings back a value that a form saved as the JSON text of its keys; `commit` writes it. */
  readonly restore: (text: string, commit: (value: unknown) => void) => void
  readonly stopRestoring: () => void
  /** Whether the value that is being written only completes a restored one. */
  readonly isFilling: () => boolean
  /** The keys that stand for entries of the value until their items are there. */
  readonly savedKeys: (value: unknown) => ReadonlyMap<number, string> | undefined
}

export function createValueRestore(
  store: Store<{ value: unknown; multiple: boolean }>,
  valueOf: (key: string) => unknown,
): ValueRestore {
  let current: Restoring | undefined
  let isFilling = false
  let unsubscribe: (() => void) | undefined

  const stopRestoring = () => {
    current = undefined
    unsubscribe?.()
    unsubscribe = undefined
  }
  const toValue = (values: readonly unknown[]) => {
    const { multiple } = store.get()
    return multiple ? values : (values[0] ?? emptyValue(false))
  }
  const fill = () => {
    if (!current) return
    const { value, unmatched } = current
    if (store.get().value !== value) return stopRestoring()
    const missing = new Map([...unmatched].filter(([, key]) => valueOf(key) === undefined))
    if (missing.size === unmatched.size) return
    const filled = asList(value).map((each, index) => {
      const key = unmatched.get(index)
      return key === undefined ? each : (valueOf(key) ?? each)
    })
    current = { value: toValue(filled), unmatched: missing }
    isFilling = true
    store.set({ value: current.value })
    isFilling = false
    if (missing.size === 0) stopRestoring()
  }

  return {
    restore: (text, commit) => {
      stopRestoring()
      const saved = parseKeys(text)
      const keys = store.get().multiple ? saved : saved.slice(0, 1)
      const unmatched = new Map([...keys.entries()].filter(([, key]) => valueOf(key) === undefined))
      const value = toValue(keys.map(key => valueOf(key) ?? key))
      if (unmatched.size === 0) return commit(value)
      const started = { value, unmatched }
      current = started
      commit(value)
      if (current !== started) return
      const written = store.get().value
      if (!sameValue(written, value)) return stopRestoring()
      current = { value: written, unmatched }
      unsubscribe = store.subscribe(fill)
    },
    stopRestoring,
    isFilling: () => isFilling,
    savedKeys: value => (current?.value === value ? current?.unmatched : undefined),
  }
}

function parseKeys(text: string): readonly string[] {
  try {
    const saved: unknown = JSON.parse(text)
    return Array.isArray(saved) ? saved.map(String) : []
  } catch {
    // Another version of the page may have saved something else.
    return []
  }
}
