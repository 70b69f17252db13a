import { deepEqual } from '#src/lib/deep-equal.ts'

/** Gives rows that look as they did before as the same objects, so that only the others are drawn again. */
export function rowKeeper<Row extends { readonly id: string }>() {
  let kept: readonly Row[] = []
  return (rows: readonly Row[]): readonly Row[] => {
    const before = new Map(kept.map(row => [row.id, row]))
    const next = rows.map(row => {
      const known = before.get(row.id)
      return known && deepEqual(known, row) ? known : row
    })
    const isSame = next.length === kept.length && next.every((row, at) => row === kept[at])
    if (!isSame) kept = next
    return kept
  }
}
