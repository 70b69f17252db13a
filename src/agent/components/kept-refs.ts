type Kept = { readonly registered: number; readonly refs: readonly string[] }

const MAX_KEYS = 500

/** Refs of components that have left, for those like them that come next: a list that is rendered anew keeps its refs. */
export function createKeptRefs(registered: () => number) {
  const kept = new Map<string, Kept>()
  return {
    /** Refs add up only while nothing new comes, as when a whole list leaves. */
    keep: (key: string, ref: string) => {
      const before = kept.get(key)
      const count = registered()
      if (before?.registered === count) return void kept.set(key, { registered: count, refs: [...before.refs, ref] })
      kept.delete(key)
      kept.set(key, { registered: count, refs: [ref] })
      const [oldest] = kept.keys()
      if (kept.size > MAX_KEYS && oldest !== undefined) kept.delete(oldest)
    },
    take: (key: string): string | undefined => {
      const record = kept.get(key)
      if (!record) return undefined
      const [ref, ...refs] = record.refs
      if (refs.length > 0) kept.set(key, { ...record, refs })
      else kept.delete(key)
      return ref
    },
  }
}
