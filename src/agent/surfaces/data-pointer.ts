/** What a null does: take the key away, or stay as a value. */
type Mode = 'delete-on-null' | 'store-null'

/** The keys that a pointer leads through, of which "" and "/" have none. */
export function parsePointer(pointer: string): readonly string[] {
  if (pointer === '' || pointer === '/') return []
  const segments = pointer.replace(/^\//, '').split('/')
  return segments.map(segment => segment.replaceAll('~1', '/').replaceAll('~0', '~'))
}

export const valueAtPointer = (data: unknown, pointer: string): unknown =>
  parsePointer(pointer).reduce<unknown>(ownValue, data)

/** The data with the value in that place; what can't be written there changes nothing. */
export function setDataAtPointer(data: unknown, pointer: string, value: unknown, mode: Mode = 'delete-on-null') {
  const segments = parsePointer(pointer)
  return isWritable(data, segments) ? write(data, segments, value, mode) : data
}

const ownValue = (container: unknown, key: string): unknown =>
  hasOwn(container, key) ? (container as Readonly<Record<string, unknown>>)[key] : undefined

const hasOwn = (container: unknown, key: string) =>
  typeof container === 'object' && container !== null && Object.hasOwn(container, key)

const UNSAFE: ReadonlySet<string> = new Set(['__proto__', 'constructor', 'prototype'])
/** A short message can't make a list that is longer. */
const LAST_INDEX = 10_000

function isWritable(data: unknown, segments: readonly string[]): boolean {
  let container = data
  return segments.every(segment => {
    const isTaken = container !== null && container !== undefined && typeof container !== 'object'
    if (isTaken || UNSAFE.has(segment) || (Array.isArray(container) && !isIndex(segment))) return false
    container = ownValue(container, segment)
    return true
  })
}

const isIndex = (segment: string) => /^(0|[1-9]\d*)$/.test(segment) && Number(segment) <= LAST_INDEX

function write(container: unknown, segments: readonly string[], value: unknown, mode: Mode): unknown {
  const [key, ...rest] = segments
  if (key === undefined) return value
  const isDeleting = value === null && mode === 'delete-on-null'
  if (isDeleting && !hasOwn(container, key)) return container
  // A copy with `slice` keeps the empty places of a list.
  const copy = (Array.isArray(container) ? container.slice() : { ...(container as object) }) as Record<string, unknown>
  if (isDeleting && rest.length === 0) delete copy[key]
  else copy[key] = write(ownValue(container, key), rest, value, mode)
  return copy
}
