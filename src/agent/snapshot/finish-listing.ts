import { cutText } from '#src/lib/cut-text.ts'
import { type AgentRecord, componentRecord } from '../components/component-record.ts'
import { findRow } from '../components/find-place.ts'
import { agentRegistry, offPageRecords } from '../components/registry.ts'
import type { ShownComponent } from '../components/shown-component.ts'

type Names = {
  readonly ref: string
  readonly component: string
  readonly label?: string
  readonly row?: string
  readonly sections: readonly string[]
}

/** What a listing may hold: a component on the page, or the record of one that isn't there any more. */
export type Listed =
  | { readonly names: Names; readonly shown: ShownComponent; readonly record?: AgentRecord }
  | { readonly names: Names; readonly shown?: undefined; readonly record: AgentRecord; readonly row?: Element }

const ROW_LENGTH = 80

export const listed = (shown: ShownComponent, record?: AgentRecord): Listed => ({ names: shown.entry, shown, record })

/** What has left the page, with the state it had. */
export const listedOffPage = (): readonly Listed[] =>
  offPageRecords().map(record => {
    const { ref, component, label, row } = record
    return { names: { ref, component, label, row, sections: agentRegistry.offPage.sectionsOf(ref) }, record }
  })

/**
 * The records to keep, as part of the whole listing: a section tells apart what has the same names, and only the first
 * record of a row has all of its text.
 */
export function finishListing(all: readonly Listed[], kept: readonly Listed[] = all): readonly AgentRecord[] {
  const counts = new Map<string, number>()
  for (const { names } of all) counts.set(keyOf(names), (counts.get(keyOf(names)) ?? 0) + 1)
  let at = 0
  return kept.map(one => {
    at = all.indexOf(one, at)
    const record = one.shown ? (one.record ?? componentRecord(one.shown)) : one.record
    const row = rowOf(one)
    const isSameRow = row !== undefined && row === rowOf(all[at - 1])
    const { sections } = one.names
    const needsSection = record.offPage || (counts.get(keyOf(one.names)) ?? 0) > 1
    return {
      ...record,
      ...(isSameRow && record.row && { row: cutText(record.row, ROW_LENGTH) }),
      ...(needsSection && sections.length > 0 && { section: sections.join(' > ') }),
    }
  })
}

const keyOf = ({ component, label = '', row = '' }: Names) => `${component}\0${label}\0${row}`

export const rowOf = (one: Listed | undefined): Element | undefined =>
  one?.shown ? findRow(one.shown.parts) : one?.row

/** Stands for records that were left out. */
export const moreEntry = (more: number): AgentRecord => ({
  ref: 'more',
  component: 'more',
  more,
  use: 'query',
  actions: [],
})
