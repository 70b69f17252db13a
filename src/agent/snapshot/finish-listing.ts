import { type AgentRecord, componentRecord } from '../components/component-record.ts'
import { findRow } from '../components/find-place.ts'
import type { ShownComponent } from '../components/shown-component.ts'

/** A record with where its component stands. */
export type ListedRecord = {
  readonly record: AgentRecord
  readonly row?: Element
  readonly sections: readonly string[]
}

const ROW_LENGTH = 80

export const listedRecord = (component: ShownComponent): ListedRecord => ({
  record: componentRecord(component),
  row: findRow(component.parts),
  sections: component.entry.sections,
})

/** Names the section of what has a namesake or is off the page, and says what a row says only once at length. */
export function finishListing(listed: readonly ListedRecord[]): readonly AgentRecord[] {
  const counts = new Map<string, number>()
  for (const { record } of listed) counts.set(namesOf(record), (counts.get(namesOf(record)) ?? 0) + 1)
  return listed.map(({ record, row, sections }, index) => {
    const isSameRow = row !== undefined && row === listed[index - 1]?.row
    const needsSection = record.offPage || (counts.get(namesOf(record)) ?? 0) > 1
    return {
      ...record,
      ...(isSameRow && record.row && { row: record.row.slice(0, ROW_LENGTH) }),
      ...(needsSection && sections.length > 0 && { section: sections.join(' > ') }),
    }
  })
}

const namesOf = ({ component, label = '', row = '' }: AgentRecord) => JSON.stringify([component, label, row])
