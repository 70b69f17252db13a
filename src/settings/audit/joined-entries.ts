type Entry = { readonly id: string }

/**
 * The newest entries before those known already. Nothing when they don't meet: then so many came at once that some in
 * between are missing.
 */
export function joinedEntries<Row extends Entry>(
  newest: readonly Row[],
  known: readonly Row[],
): readonly Row[] | undefined {
  const ids = new Set(newest.map(({ id }) => id))
  const before = known.filter(({ id }) => !ids.has(id))
  const isNew = newest.length + before.length > known.length
  if (!isNew) return known
  return before.length < known.length ? [...newest, ...before] : undefined
}
