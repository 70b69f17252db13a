import type { HealthIncident, Pulse } from '#modules/health/data.ts'
import { incidentNote, timeOf } from '../record/landed-record.ts'
import type { TrunkChange } from '../record/use-server-trunk.ts'
import type { PulseRow, TrailGroup } from '../trail/group-trail.ts'
import { toTrailEntry, type TrailEntry } from '../trail/trail-entry.ts'

/** So many incidents are read, those that are open first. */
export const MOST_INCIDENTS = 50

export type OpenIncident = Omit<HealthIncident, 'lastSeenAt'> & { readonly lastSeenAt: number }

export function toPulseRow({ at, checks, signals, ...pulse }: Pulse): PulseRow {
  const passedChecks = checks.filter(({ ok }) => ok).length
  return { ...pulse, ...signals, at: timeOf(at), passedChecks, failedChecks: checks.length - passedChecks }
}

export const openIncidents = (incidents: readonly HealthIncident[]): OpenIncident[] =>
  incidents
    .filter(({ status }) => status !== 'resolved')
    .map(incident => ({ ...incident, lastSeenAt: timeOf(incident.lastSeenAt) }))

export function toHealthEntry(
  { change, record, projectId, projectName }: TrunkChange,
  serverId: string,
  nameOf: (id: string) => string,
): TrailEntry {
  const failedChecks = change.state === 'attention' ? Math.max(1, change.findings.length) : 0
  const incident = incidentNote(change, nameOf)
  return toTrailEntry(projectId ?? serverId, projectName, record, nameOf(record.by), failedChecks, incident)
}

export type GroupFilter = 'all' | 'attention'

/** The groups that pass the filter, and the one on show: the selected one, unless the filter hides it. */
export function shownGroups(groups: readonly TrailGroup[], filter: GroupFilter, selectedId: string | undefined) {
  const passing = filter === 'all' ? groups : groups.filter(({ tone }) => tone !== 'healthy')
  const first = passing.find(({ pulse, entries }) => pulse || entries.length > 0) ?? passing[0] ?? groups[0]
  return { passing, shown: passing.find(({ id }) => id === selectedId) ?? first }
}
