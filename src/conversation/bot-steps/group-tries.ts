/** One thing that was tried. */
export type TryItem = {
  /** Empty for what never belongs to others. */
  readonly tool: string
  readonly ok: boolean
  /** Set for a note, which isn't a try. */
  readonly said?: unknown
}

export type TryGroup<Item extends TryItem> = { readonly item: Item; readonly failedTries: readonly Item[] }

/** Puts what passed in the place of the first failed try of the same tool, and the failed tries into it. */
export function groupTries<Item extends TryItem>(items: readonly Item[]): TryGroup<Item>[] {
  const groups: (TryGroup<Item> | undefined)[] = []
  const failedAt = new Map<string, number[]>()
  for (const item of items) {
    const { tool, ok, said } = item
    const places = said === undefined ? failedAt.get(tool) : undefined
    const [first] = places ?? []
    if (ok && places && first !== undefined) {
      const failedTries = places.flatMap(place => groups[place]?.item ?? [])
      for (const place of places) groups[place] = undefined
      groups[first] = { item, failedTries }
      failedAt.delete(tool)
      continue
    }
    if (!ok && tool && said === undefined) failedAt.set(tool, [...(places ?? []), groups.length])
    groups.push({ item, failedTries: [] })
  }
  return groups.filter(group => group !== undefined)
}
