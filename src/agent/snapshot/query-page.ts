import type { AgentRecord } from '../components/component-record.ts'
import { errorText } from '../components/error-text.ts'
import { readPage } from '../components/read-page.ts'
import type { ShownComponent } from '../components/shown-component.ts'
import { type AgentPage, MAX_RECORDS } from '../finding/agent-page.ts'
import { isKind } from '../finding/find-component.ts'
import { findOnPage } from '../finding/resolve-component.ts'
import { holdsWords } from '../finding/words.ts'
import { finishListing, type Listed, listed, listedOffPage, moreEntry } from './finish-listing.ts'
import { itemsWith, recordWithItems } from './query-items.ts'
import { firstRows, readClosed } from './read-closed.ts'

export type QueryInput = {
  /** Words of labels and rows, or a part of an item. */
  readonly text?: string
  /** Names the one component whose items are read. */
  readonly within?: string
  readonly kind?: string
  /** Reads closed tabs and sections too. */
  readonly closed?: boolean
  /** How many items to skip. */
  readonly from?: number
}
export type QueryResult = readonly AgentRecord[] | { readonly error: string }

/** Finds components by what is asked for, or tells why that can't be done. */
export async function queryPage(page: AgentPage, input: QueryInput = {}): Promise<QueryResult> {
  const { text, within, kind, closed, from } = input
  if (text === undefined && within === undefined && kind === undefined && !closed) {
    return { error: 'query takes text, within, kind or closed. snapshot lists what is on the page.' }
  }
  if (from !== undefined && (within === undefined || !Number.isInteger(from) || from < 0)) {
    return { error: 'from goes with within and counts the items to skip, like { "within": "Country", "from": 50 }.' }
  }
  page.forget()
  if (within !== undefined) return queryWithin(page, within, input)
  try {
    const collected = closed ? await readClosed(page) : []
    return readPage(() => listMatching(page, collected, input))
  } catch (error) {
    return { error: `${errorText(error)} What is closed wasn't read.` }
  }
}

/** Takes what an agent sent for its question: fields of another kind count as left out. */
export function readQueryInput(input: unknown): QueryInput {
  if (typeof input !== 'object' || input === null) return {}
  const { text, within, kind, closed, from }: { readonly [field in keyof QueryInput]?: unknown } = input
  const textOf = (value: unknown) =>
    typeof value === 'string' || typeof value === 'number' ? String(value) : undefined
  return {
    text: textOf(text),
    within: textOf(within),
    kind: textOf(kind),
    closed: closed === true,
    // What isn't a number is answered with how it is used.
    from: from === undefined || from === null ? undefined : typeof from === 'number' ? from : Number.NaN,
  }
}

function queryWithin(page: AgentPage, name: string, { text, from }: QueryInput): QueryResult {
  try {
    const found = findOnPage(page, name)
    return found instanceof Error ? { error: found.message } : [recordWithItems(found, text, from)]
  } catch (error) {
    return { error: errorText(error) ?? '' }
  }
}

function listMatching(
  page: AgentPage,
  collected: readonly Listed[],
  { text, kind }: QueryInput,
): readonly AgentRecord[] {
  const isOfKind = ({ names }: Listed) => kind === undefined || isKind(names.component, kind)
  const isCalled = ({ names: { label = '', row = '' } }: Listed) => !text || holdsWords(`${label} ${row}`, text)
  const shown = page.shown().flatMap(component => {
    const one = listed(component)
    if (!isOfKind(one)) return []
    return isCalled(one) ? one : (byItems(component, text) ?? [])
  })
  const refs = new Set(collected.map(({ names }) => names.ref))
  const limited = text || kind ? { kept: collected, leftOut: 0 } : firstRows(collected)
  const others = [...limited.kept, ...listedOffPage().filter(({ names }) => !refs.has(names.ref))]
  const all = [...shown, ...others.filter(one => isOfKind(one) && isCalled(one))]
  const more = Math.max(0, all.length - MAX_RECORDS) + limited.leftOut
  const records = finishListing(all, all.slice(0, MAX_RECORDS))
  return more > 0 ? [...records, moreEntry(more)] : records
}

/** A list whose items hold the text is found by them. */
function byItems(component: ShownComponent, text = ''): Listed | undefined {
  return itemsWith(component, text).length > 0 ? listed(component, recordWithItems(component, text)) : undefined
}
