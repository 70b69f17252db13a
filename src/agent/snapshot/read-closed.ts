import { fieldInUse } from '#src/lib/kept-field.ts'
import { componentRecord } from '../components/component-record.ts'
import { findRow } from '../components/find-place.ts'
import { AgentError } from '../finding/agent-error.ts'
import type { AgentPage } from '../finding/agent-page.ts'
import { Exploration } from '../finding/exploration.ts'
import { explore } from '../finding/explore.ts'
import { type Listed, rowOf } from './finish-listing.ts'

const MAX_ROWS = 3

/** Opens every closed tab and section once, and gives what came into view there. */
export async function readClosed(page: AgentPage): Promise<readonly Listed[]> {
  const collected = new Map<string, Listed>()
  page.exploration = new Exploration()
  await explore(
    page,
    () => false,
    (component, path) => {
      const { ref, sections } = component.entry
      if (collected.has(ref)) return
      // By the time of the answer it is closed again.
      const record = { ...componentRecord(component), offPage: true }
      const row = findRow(component.parts)
      const names = { ...component.entry, sections: sections.length > 0 ? sections : [path] }
      collected.set(ref, { names, record, row })
    },
  )
  if (fieldInUse()) throw new AgentError('The person is writing right now.')
  return [...collected.values()]
}

/** Of a table only its first rows, which show what the others are like; and how many were left out. */
export function firstRows(listed: readonly Listed[]): { readonly kept: readonly Listed[]; readonly leftOut: number } {
  const rows = new Map<string, Set<Element>>()
  const leftOut = new Set<Element>()
  const kept = listed.filter(one => {
    const row = rowOf(one)
    if (!row) return true
    const section = one.names.sections.join(' > ')
    const ofSection = rows.get(section) ?? new Set()
    rows.set(section, ofSection)
    if (ofSection.size < MAX_ROWS) ofSection.add(row)
    if (!ofSection.has(row)) leftOut.add(row)
    return ofSection.has(row)
  })
  return { kept, leftOut: leftOut.size }
}
