type DiffRow = {
  readonly kind: 'context' | 'removed' | 'added'
  /** Counted from 1. */
  readonly number: number
  readonly text: string
}
export type LineDiff = { readonly rows: readonly DiffRow[]; readonly additions: number; readonly deletions: number }

/** What lies between the first and the last difference of two texts, as one change. */
export function lineDiff(oldText: string, newText: string): LineDiff {
  const [old, next] = [linesOf(oldText), linesOf(newText)]
  const shorter = Math.min(old.length, next.length)
  let start = 0
  while (start < shorter && old[start] === next[start]) start++
  let [oldEnd, newEnd] = [old.length, next.length]
  while (oldEnd > start && newEnd > start && old[oldEnd - 1] === next[newEnd - 1]) {
    oldEnd--
    newEnd--
  }
  const rowsOf = (kind: DiffRow['kind'], lines: readonly string[], from: number, to: number) =>
    lines.slice(from, to).map((text, index) => ({ kind, number: from + index + 1, text }))
  return {
    rows: [
      ...rowsOf('context', next, 0, start),
      ...rowsOf('removed', old, start, oldEnd),
      ...rowsOf('added', next, start, newEnd),
      ...rowsOf('context', next, newEnd, next.length),
    ],
    additions: newEnd - start,
    deletions: oldEnd - start,
  }
}

const linesOf = (text: string) => (text === '' ? [] : text.replaceAll('\r\n', '\n').split('\n'))
