import type { z } from '#core/zod.ts'
import type { Message, Page, Row } from '#modules/message/data.ts'
import { UNKNOWN_CURSOR } from '#src/backend/recent-message.ts'
import { sameJson } from '#src/records/same-json.ts'

export type HistoryPage = z.output<typeof Page>

/** What is known of a place, oldest first. */
export type LoadedRows = {
  readonly rows: readonly Row[]
  /** Where rows are missing: what reads them, by the key of the row after them. */
  readonly missing: ReadonlyMap<string, string>
}

export const NO_ROWS: LoadedRows = { rows: [], missing: new Map() }

export const timeOfRow = (row: Row): string => (row.type === 'message' ? row.message.at : row.at)
/** It is the id of the row's message on the page as well. */
export const keyOf = (row: Row): string => (row.type === 'message' ? row.message.id : `${row.kind}:${row.id}`)

/** Takes over a page that ends before a row, or the newest one. Rows that newer ones have pushed out of it stay. */
export function withPage(loaded: LoadedRows, { items, next }: HistoryPage, before?: string): LoadedRows {
  const { rows } = loaded
  const end = before === undefined ? rows.length : rows.findIndex(row => keyOf(row) === before)
  if (end === -1) return loaded
  const [first] = items
  const start = first && next !== undefined ? Math.min(placeOf(rows, first), end) : 0
  const [replaced, following] = [rows.slice(start, end), rows[start]]
  const known = new Map(replaced.map(row => [keyOf(row), row]))

  const missing = new Map(loaded.missing)
  // Before a row with an unknown cursor nothing can be read, but from this page on one gets there.
  const top = rows.slice(0, start).findLast(row => missing.has(keyOf(row)))
  const isStuck = top !== undefined && missing.get(keyOf(top)) === UNKNOWN_CURSOR
  const isApart = start === 0 || isStuck || !following || missing.has(keyOf(following))
  for (const key of known.keys()) missing.delete(key)
  if (before !== undefined) missing.delete(before)
  if (first && next !== undefined && isApart) {
    missing.set(keyOf(first), next || (loaded.missing.get(keyOf(first)) ?? UNKNOWN_CURSOR))
  }
  const added = items.map(row => unchanged(known.get(keyOf(row)), row))
  return { rows: [...rows.slice(0, start), ...added, ...rows.slice(end)], missing }
}

/** There may be rows before the first one. */
export function withUnknownStart({ rows, missing }: LoadedRows): LoadedRows {
  const firsts = rows.slice(0, 1).map(row => [keyOf(row), UNKNOWN_CURSOR] as const)
  return { rows, missing: new Map([...missing, ...firsts]) }
}

/** What reads the rows that are missing before one. Where that is unknown, one gets there from further down. */
export function cursorBefore({ rows, missing }: LoadedRows, key: string): string | undefined {
  if (!missing.has(key)) return undefined
  const following = rows.slice(rows.findIndex(row => keyOf(row) === key))
  return following.map(row => missing.get(keyOf(row))).find(Boolean)
}

/** Shows a message as it is now. One that came back takes its place again, as far as that is loaded. */
export function withMessage(loaded: LoadedRows, message: Message): LoadedRows {
  const { rows, missing } = loaded
  const row: Row = { type: 'message', message }
  const index = indexOf(rows, message.id)
  if (index !== -1) return sameJson(rows[index], row) ? loaded : { ...loaded, rows: rows.with(index, row) }
  const place = placeOf(rows, row)
  const following = rows[place]
  if (following && missing.has(keyOf(following))) return loaded
  return { ...loaded, rows: rows.toSpliced(place, 0, row) }
}

export function messageIn({ rows }: LoadedRows, id: string): Message | undefined {
  const row = rows[indexOf(rows, id)]
  return row?.type === 'message' ? row.message : undefined
}

export function withoutMessage(loaded: LoadedRows, id: string): LoadedRows {
  const index = indexOf(loaded.rows, id)
  if (index === -1) return loaded
  const missing = new Map(loaded.missing)
  const cursor = missing.get(id)
  const following = loaded.rows[index + 1]
  missing.delete(id)
  if (cursor !== undefined && following && !missing.has(keyOf(following))) missing.set(keyOf(following), cursor)
  return { rows: loaded.rows.toSpliced(index, 1), missing }
}

/** Before which row others have to be read, until so many from before a time are there, or the first one. */
export function missingBefore({ rows, missing }: LoadedRows, at: number, older: number): string | undefined {
  const end = countBefore(rows, at)
  const wanted = rows.slice(Math.max(0, end - older + 1), end + 1)
  return wanted.map(keyOf).findLast(key => missing.has(key))
}

/** How many rows are older than the time. */
export function countBefore(rows: LoadedRows['rows'], at: number): number {
  const index = rows.findIndex(row => Date.parse(timeOfRow(row)) >= at)
  return index === -1 ? rows.length : index
}

const indexOf = (rows: readonly Row[], key: string) => rows.findLastIndex(row => keyOf(row) === key)

/** The index at which the row stands, or would stand. Most are among the newest. */
function placeOf(rows: readonly Row[], row: Row): number {
  const index = indexOf(rows, keyOf(row))
  return index !== -1 ? index : rows.findLastIndex(known => timeOfRow(known) <= timeOfRow(row)) + 1
}

/** What is drawn already isn't drawn again for a copy. */
const unchanged = (known: Row | undefined, row: Row) => (known && sameJson(known, row) ? known : row)
