type Anchor = { readonly key: string; readonly base: readonly string[] }

export type MultiSelectionOptions<Details> = {
  /** The selected keys, in the order in which they were selected. */
  readonly keys: () => readonly string[]
  /** False when the change was refused. */
  readonly set: (keys: readonly string[], details: Details) => boolean
  /** All keys, as they are shown. */
  readonly order: () => readonly string[]
  readonly selectable: (key: string) => boolean
}

/** Selects by single keys, by ranges from an anchor, and all at once. */
export function createMultiSelection<Details>({ keys, set, order, selectable }: MultiSelectionOptions<Details>) {
  let anchor: Anchor | null = null
  const setAnchor = (key: string | null) => {
    anchor = key === null ? null : { key, base: [...keys()] }
  }
  const setIfChanged = (next: readonly string[], details: Details) => {
    const current = keys()
    if (next.length !== current.length || next.some((key, index) => key !== current[index])) set(next, details)
  }

  return {
    toggle: (key: string, details: Details) => {
      if (!selectable(key)) return
      const current = keys()
      const next = current.includes(key) ? without(current, [key]) : [...current, key]
      if (set(next, details)) anchor = { key, base: next }
    },
    replace: (key: string, details: Details) => {
      if (!selectable(key)) return
      const current = keys()
      const isAlone = current.length === 1 && current[0] === key
      if (isAlone || set([key], details)) anchor = { key, base: [key] }
    },
    /** Selects from the anchor to the key; `from` is where the range starts without one. */
    extend: (
      key: string,
      { from = key, additive = false }: { readonly from?: string; readonly additive?: boolean },
      details: Details,
    ) => {
      const all = order()
      if (!anchor || !all.includes(anchor.key)) setAnchor(from)
      if (!anchor) return
      const range = rangeBetween(all, anchor.key, key).filter(selectable)
      setIfChanged(additive ? union(anchor.base, range) : range, details)
    },
    /** Selects all, or none when all are selected. */
    toggleAll: (details: Details) => {
      const current = keys()
      const all = order().filter(selectable)
      const next = union(current, all)
      setIfChanged(next.length > current.length ? next : without(current, all), details)
    },
    anchor: (): string | null => anchor?.key ?? null,
    setAnchor,
    resetAnchor: () => setAnchor(null),
  }
}

function rangeBetween(order: readonly string[], a: string, b: string): readonly string[] {
  const ends = [order.indexOf(a), order.indexOf(b)]
  const first = Math.min(...ends)
  return first < 0 ? [] : order.slice(first, Math.max(...ends) + 1)
}

function union(keys: readonly string[], more: readonly string[]): readonly string[] {
  const known = new Set(keys)
  return [...keys, ...more.filter(key => !known.has(key))]
}

function without(keys: readonly string[], removed: readonly string[]): readonly string[] {
  const gone = new Set(removed)
  return keys.filter(key => !gone.has(key))
}
