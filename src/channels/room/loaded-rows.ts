import type { z } from '#core/zod.ts'
import type { Message, Page, Row } from '#modules/message/data.ts'
import { sameJson } from '#src/records/same-json.ts'

export type HistoryPage = z.output<typeof Page>

/** What is known of a place: its newest rows, and those before them without a gap. Oldest first. */
export type LoadedRows = {
  readonly rows: readonly Row[]
  /** Where the rows before these are read; nothing when the first one is here. */
  readonly next?: string
}

export const timeOfRow = (row: Row): string => (row.type === 'message' ? row.message.at : row.at)
const keyOf = (row: Row) => (row.type === 'message' ? row.message.id : `${row.kind}:${row.id}`)

/** Takes over the newest page. Rows that newer ones have pushed out of it stay. */
export function withNewestPage(loaded: LoadedRows | undefined, page: HistoryPage): LoadedRows {
  const known = new Map(loaded?.rows.map(row => [keyOf(row), row]))
  const rows = page.items.map(row => unchanged(known.get(keyOf(row)), row))
  const [first] = rows
  if (!loaded || !first || page.next === undefined) return { rows, next: page.next }

  const earlier = isGap(loaded, page) ? [] : loaded.rows.slice(0, startOf(loaded.rows, first))
  if (earlier.length === 0) return { rows, next: page.next }
  return { rows: [...earlier, ...rows], next: loaded.next }
}

/** Whether more was said since than the newest page holds. */
export function isGap({ rows }: LoadedRows, { items: [first], next }: HistoryPage): boolean {
  const newest = rows.at(-1)
  return next !== undefined && first !== undefined && (!newest || timeOfRow(newest) < timeOfRow(first))
}

/** Puts the rows of an older page before the others. */
export const withOlderPage = ({ rows }: LoadedRows, page: HistoryPage): LoadedRows => ({
  rows: [...page.items, ...rows],
  next: page.next,
})

/** Shows a message as it is now. One that came back takes its place again, as far as that is loaded. */
export function withMessage(loaded: LoadedRows, message: Message): LoadedRows {
  const { rows, next } = loaded
  const row: Row = { type: 'message', message }
  const index = rows.findLastIndex(known => keyOf(known) === message.id)
  if (index !== -1) return sameJson(rows[index], row) ? loaded : { ...loaded, rows: rows.with(index, row) }
  const place = startOf(rows, row)
  const isBefore = place === 0 && next !== undefined
  return isBefore ? loaded : { ...loaded, rows: rows.toSpliced(place, 0, row) }
}

export function messageIn({ rows }: LoadedRows, id: string): Message | undefined {
  const row = rows.findLast(known => known.type === 'message' && known.message.id === id)
  return row?.type === 'message' ? row.message : undefined
}

export function withoutMessage(loaded: LoadedRows, id: string): LoadedRows {
  const rows = loaded.rows.filter(row => keyOf(row) !== id)
  return rows.length === loaded.rows.length ? loaded : { ...loaded, rows }
}

/** The index at which the row stands, or would stand. */
function startOf(rows: readonly Row[], row: Row): number {
  const index = rows.findIndex(known => keyOf(known) === keyOf(row))
  if (index !== -1) return index
  const later = rows.findIndex(known => timeOfRow(known) > timeOfRow(row))
  return later === -1 ? rows.length : later
}

/** What is drawn already isn't drawn again for a copy. */
const unchanged = (known: Row | undefined, row: Row) => (known && sameJson(known, row) ? known : row)
