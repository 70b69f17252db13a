/** The keys of items by the id of their list, in order; an item is in one list at most. */
export type ItemLists = { readonly [list: string]: readonly string[] }
export type ItemPlace = { readonly list: string; readonly index: number }

export function placeOf(lists: ItemLists, key: string): ItemPlace | undefined {
  for (const [list, keys] of Object.entries(lists)) {
    const index = keys.indexOf(key)
    if (index >= 0) return { list, index }
  }
  return undefined
}

export function moveKeyInLists(lists: ItemLists, key: string, list: string, index: number): ItemLists {
  const others = Object.entries(lists).map(([id, keys]) => [id, keys.filter(other => other !== key)] as const)
  const without: ItemLists = Object.fromEntries(others)
  const target = without[list] ?? []
  return { ...without, [list]: target.toSpliced(Math.max(0, index), 0, key) }
}

/** Where an item that was moved in the old lists belongs in the new ones: after those before it that are still there. */
export function rebasedPlace(old: ItemLists, lists: ItemLists, key: string): ItemPlace | undefined {
  const place = placeOf(old, key)
  const keys = place && lists[place.list]
  if (!keys) return undefined
  const before = old[place.list]?.slice(0, place.index) ?? []
  return { list: place.list, index: before.filter(other => keys.includes(other)).length }
}
