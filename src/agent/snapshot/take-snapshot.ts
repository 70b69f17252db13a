import type { AgentRecord } from '../components/component-record.ts'
import { isOpen } from '../components/component-state.ts'
import { readPage } from '../components/read-page.ts'
import { isCovered } from '../components/visibility.ts'
import type { AgentPage } from '../finding/agent-page.ts'
import { revealSteps } from '../finding/reveal-steps.ts'
import { finishListing, type Listed, listed, listedOffPage, moreEntry } from './finish-listing.ts'

const CLOSED_NOTE =
  'act finds a component in these by its label and opens the tab or section itself, so one act can hold every step. ' +
  'query with closed: true lists what they hold.'

/** The components on the page, what has left it, and which tabs and sections are closed. */
export function takeSnapshot(page: AgentPage): readonly AgentRecord[] {
  page.forget()
  return readPage(() => {
    const shown = page.shown()
    const all = [...shown.map(component => listed(component)), ...listedOffPage()]
    const kept = keepOpen(all, page.maxRecords)
    const records = finishListing(all, kept)
    const more = all.length - kept.length
    const closed = revealSteps(shown).map(({ item }) => item.label)
    return [
      ...records,
      ...(more > 0 ? [moreEntry(more)] : []),
      ...(closed.length > 0 ? [{ ref: 'closed', component: 'closed', closed, note: CLOSED_NOTE, actions: [] }] : []),
    ]
  })
}

/**
 * Of a long page, the open components and as many of the first others as there is room for. What an open dialog covers
 * can't be used now, and gets the room that is left.
 */
function keepOpen(all: readonly Listed[], max: number): readonly Listed[] {
  if (all.length <= max) return all
  const {
    open = [],
    free = [],
    covered = [],
  } = Object.groupBy(all, ({ shown }) =>
    shown && isOpen(shown.instance) ? 'open' : shown && isCovered(shown) ? 'covered' : 'free',
  )
  const room = Math.max(0, max - open.length)
  const kept = new Set([...open, ...[...free, ...covered].slice(0, room)])
  return all.filter(one => kept.has(one))
}
