type Page<Item> = { readonly items: readonly Item[]; readonly next?: string | undefined }

/** Longer lists are searched, not looked through. */
const MAX_PAGES = 20

/** Reads a list page after page. Where it is still longer than anybody looks through, the answer keeps its `next`. */
export async function wholeList<Item>(read: (cursor: string | undefined) => Promise<Page<Item>>): Promise<Page<Item>> {
  const items: Item[] = []
  let next: string | undefined
  let pages = 0
  do {
    const page = await read(next)
    items.push(...page.items)
    next = page.next
  } while (next !== undefined && ++pages < MAX_PAGES)
  return next === undefined ? { items } : { items, next }
}
