let isReading = false
const known = new Set<Map<object, unknown>>()

/** Runs what changes nothing on the page, so that what several components share is looked at once. */
export function readPage<T>(read: () => T): T {
  if (isReading) return read()
  isReading = true
  try {
    return read()
  } finally {
    isReading = false
    for (const results of known) results.clear()
  }
}

/** Looks at each node once while the page is read, else each time. */
export function lookOnce<N extends Node, T>(look: (node: N) => T): (node: N) => T {
  const results = new Map<N, T>()
  known.add(results)
  return node => {
    if (!isReading) return look(node)
    const before = results.get(node)
    if (before !== undefined) return before
    const result = look(node)
    results.set(node, result)
    return result
  }
}
