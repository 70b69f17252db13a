import type { TextRange } from './editor-adapter.ts'

/** Where two texts differ: the replaced range of the old one, and what stands there now. */
export function diffText(before: string, after: string): { readonly range: TextRange; readonly inserted: string } {
  const shorter = Math.min(before.length, after.length)
  let head = 0
  while (head < shorter && before[head] === after[head]) head++
  let tail = 0
  while (tail < shorter - head && before[before.length - 1 - tail] === after[after.length - 1 - tail]) tail++
  return { range: { start: head, end: before.length - tail }, inserted: after.slice(head, after.length - tail) }
}

/** Where an offset of the old text stands in the new one. */
export function movedOffset(previous: string, next: string, offset: number): number {
  const { range, inserted } = diffText(previous, next)
  if (offset < range.end) return Math.min(offset, range.start + inserted.length)
  return offset + next.length - previous.length
}
