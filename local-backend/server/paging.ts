type List<Row> = {
  /** Names the list and what it shows: a cursor of another list is refused. */
  readonly list: string
  readonly rows: Iterable<Row>
  /** Sorts the rows, and says where a page ended. */
  readonly keyOf: (row: Row) => string
  readonly newestFirst?: boolean
}

/** One page of a list; nothing for a foreign cursor. Rows that come or go between two reads don't move the others. */
export function pageOf<Row>(
  { list, rows, keyOf, newestFirst = false }: List<Row>,
  { cursor, limit }: { cursor?: string | undefined; limit: number },
): { items: Row[]; next?: string } | undefined {
  const last = cursor === undefined ? undefined : readCursor(cursor, list)
  if (cursor !== undefined && last === undefined) return undefined

  const keyed = Array.from(rows, row => ({ row, key: keyOf(row) }))
  const rest = last === undefined ? keyed : keyed.filter(({ key }) => (newestFirst ? key < last : key > last))
  rest.sort((a, b) => (a.key < b.key === newestFirst ? 1 : -1))
  const page = rest.slice(0, limit)
  const items = page.map(({ row }) => row)
  const end = page.at(-1)
  return end && rest.length > limit ? { items, next: makeCursor(list, end.key) } : { items }
}

export const makeCursor = (list: string, key: string) =>
  Buffer.from(JSON.stringify({ list, key })).toString('base64url')

/** Where the page of a cursor ended; nothing for a foreign cursor. */
export function readCursor(cursor: string, list: string): string | undefined {
  try {
    const made = JSON.parse(Buffer.from(cursor, 'base64url').toString())
    return made.list === list ? String(made.key) : undefined
  } catch {
    return undefined
  }
}

/** How many a list answers when nobody says. */
export const PAGE = 50

/** The part of a newest-first list that follows the row with the id `before`. */
export function olderRows<Row extends { readonly id?: unknown }>(
  rows: readonly Row[],
  { before, limit = PAGE }: { before?: string | undefined; limit?: number | undefined },
): Row[] {
  const start = before === undefined ? 0 : rows.findIndex(({ id }) => id === before) + 1 || rows.length
  return rows.slice(start, start + limit)
}

/** Sorts what changed last to the front. */
export const newestFirst = <Row extends { readonly updatedAt: string }>(rows: Row[]): Row[] =>
  rows.sort((a, b) => (a.updatedAt < b.updatedAt ? 1 : -1))
