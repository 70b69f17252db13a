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
