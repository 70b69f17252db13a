type Pair = { readonly a: object; readonly b: object; readonly outer: Pair | undefined }

/** Lists and plain objects are compared by content, everything else by identity. */
export function deepEqualValues(a: unknown, b: unknown): boolean {
  return equal(a, b, undefined)
}

type Fields = { readonly [name: string]: unknown }

/** Whether two records hold identical values under the same names, as far as `counts` says that a value matters. */
export function shallowEqual(
  a: Fields,
  b: Fields,
  counts: (name: string, value: unknown) => boolean = always,
): boolean {
  if (a === b) return true
  for (const name in a) if (!Object.is(a[name], b[name]) && counts(name, a[name])) return false
  for (const name in b) if (!(name in a) && counts(name, b[name])) return false
  return true
}

const always = () => true

export function isPlainObject(value: unknown): value is Record<string, unknown> {
  if (typeof value !== 'object' || value === null) return false
  const base: unknown = Object.getPrototypeOf(value)
  return base === Object.prototype || base === null
}

function equal(a: unknown, b: unknown, outer: Pair | undefined): boolean {
  if (a === b || (a !== a && b !== b)) return true
  if (Array.isArray(a) && Array.isArray(b)) {
    if (a.length !== b.length || isBeingCompared(a, b, outer)) return a.length === b.length
    const pair = { a, b, outer }
    return a.every((element, index) => equal(element, b[index], pair))
  }
  if (!isPlainObject(a) || !isPlainObject(b)) return false
  if (isBeingCompared(a, b, outer)) return true
  const keys = Object.keys(a)
  const pair = { a, b, outer }
  return (
    keys.length === Object.keys(b).length && keys.every(key => Object.hasOwn(b, key) && equal(a[key], b[key], pair))
  )
}

/** Values may contain themselves. */
function isBeingCompared(a: object, b: object, pair: Pair | undefined): boolean {
  for (let outer = pair; outer; outer = outer.outer) if (outer.a === a && outer.b === b) return true
  return false
}
