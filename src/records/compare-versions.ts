/** More than 0 when the first is newer. Numbers compare as numbers, anything else as text. */
export function compareVersions(a: unknown, b: unknown): number {
  if (typeof a === 'number' && typeof b === 'number') return a - b
  const [left, right] = [String(a), String(b)]
  if (left === right) return 0
  return left > right ? 1 : -1
}
