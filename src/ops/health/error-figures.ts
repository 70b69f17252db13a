import type { OpsErrorIssue } from '#modules/ops/data.ts'
import { counted } from '#src/lib/counted.ts'
import { grouped, sumOf } from '../parts/ops-numbers.ts'

export type SurfaceFilter = 'all' | OpsErrorIssue['surface']

type Issue = Pick<OpsErrorIssue, 'surface' | 'status' | 'events' | 'users' | 'isNew' | 'hourlyCounts'>

/** What the panel says of the errors of one surface, or of all. */
export function errorFigures<Shown extends Issue>(
  errors: readonly Shown[],
  hourlyTotals: readonly number[],
  filter: SurfaceFilter,
) {
  const visible = filter === 'all' ? errors : errors.filter(({ surface }) => surface === filter)
  const open = visible.filter(({ status }) => status === 'open')
  const affected = grouped(sumOf(open.map(({ users }) => users)))
  const isNew = open.filter(issue => issue.isNew).length
  // All errors may be more than those that were loaded.
  const hourly =
    filter === 'all'
      ? hourlyTotals
      : hourlyTotals.map((_, hour) => sumOf(visible.map(({ hourlyCounts }) => hourlyCounts[hour] ?? 0)))
  return {
    visible,
    openEvents: grouped(sumOf(open.map(({ events }) => events))),
    summary:
      open.length === 0
        ? 'No unresolved issues in this view.'
        : `${counted(open.length, 'open issue')} · ${affected} affected${isNew ? ` · ${isNew} new` : ''}`,
    /** The same for all rows, so that their trends can be compared. */
    highestHour: Math.max(1, ...visible.flatMap(({ hourlyCounts }) => hourlyCounts)),
    hours: hourly.map((events, hour) => ({ hour: `${String(hour).padStart(2, '0')}h`, events })),
  }
}
