/** Deeper than this nobody looks: at worst a row is drawn once more. */
const MAX_DEPTH = 12

/** Whether two values look the same all the way down, as far as it is worth comparing. */
export function deepEqual(a: unknown, b: unknown, depth = 0): boolean {
  if (a === b || Object.is(a, b)) return true
  if (depth > MAX_DEPTH || typeof a !== 'object' || typeof b !== 'object' || a === null || b === null) return false
  if (Array.isArray(a)) {
    return Array.isArray(b) && a.length === b.length && a.every((item, index) => deepEqual(item, b[index], depth + 1))
  }
  if (a instanceof Date) return b instanceof Date && a.getTime() === b.getTime()
  if (!isPlain(a) || !isPlain(b) || Object.getPrototypeOf(a) !== Object.getPrototypeOf(b)) return false
  const keys = Object.keys(a)
  return (
    keys.length === Object.keys(b).length &&
    keys.every(key => Object.hasOwn(b, key) && deepEqual(a[key], b[key], depth + 1))
  )
}

function isPlain(value: object): value is Record<string, unknown> {
  const base: unknown = Object.getPrototypeOf(value)
  return base === Object.prototype || base === null
}
