/** Follows who else makes the element inert or usable; the result ends it and gives the values that they replaced. */
export function watchInert(element: Element): () => readonly (string | null)[] {
  const replaced: (string | null)[] = []
  const note = (records: readonly MutationRecord[]) => {
    replaced.push(...records.map(({ oldValue }) => oldValue))
  }
  const observer = new MutationObserver(note)
  observer.observe(element, { attributeFilter: ['inert'], attributeOldValue: true })
  return () => {
    note(observer.takeRecords())
    observer.disconnect()
    return replaced
  }
}
