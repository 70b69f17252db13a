import { isRecord } from '#core/json-schema.ts'
import type { Pages } from '#core/records-spec.ts'
import { wholeList } from '#frontend/live/whole-list.ts'

type Ask = (input: unknown) => Promise<unknown>

/** The longest page of a list that answers its rows alone. */
const FULL_PAGE = 200

/** What a read command answers; of a list that comes in pages, all of them as if they were one. */
export async function wholeAnswer(ask: Ask, input: unknown, pages: Pages | undefined): Promise<unknown> {
  if (!pages) return ask(input)
  const asked = isRecord(input) ? input : {}
  if (pages === 'next') {
    return wholeList(async cursor => pageIn(await ask(cursor === undefined ? input : { ...asked, cursor })))
  }

  const limit = typeof asked.limit === 'number' ? asked.limit : FULL_PAGE
  const nameOf = (row: unknown) =>
    pages
      .split('|')
      .map(field => isRecord(row) && row[field])
      .join('|')
  const { items } = await wholeList(async before => {
    const rows = rowsIn(await ask(before === undefined ? input : { ...asked, before }))
    const last = nameOf(rows.at(-1))
    // A backend that doesn't know `before` gives the same page again.
    if (last === before) return { items: [] }
    return { items: rows, next: rows.length < limit ? undefined : last }
  })
  return items
}

const rowsIn = (answer: unknown): readonly unknown[] => (Array.isArray(answer) ? answer : [])

function pageIn(answer: unknown) {
  const { items, next } = isRecord(answer) ? answer : {}
  return { items: rowsIn(items), next: typeof next === 'string' ? next : undefined }
}
