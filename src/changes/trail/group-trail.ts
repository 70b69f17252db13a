import type { Pulse } from '#modules/health/data.ts'
import { counted } from '#src/lib/counted.ts'
import { shortSha } from '../record/commit-links.ts'
import { HOUR_MS, shortAge } from './trail-ages.ts'
import type { TrailEntry } from './trail-entry.ts'

/** One look at the health of main. */
export type PulseRow = Pick<Pulse, 'id' | 'cause' | 'status' | 'sha' | 'summary' | 'changeIds'> & {
  readonly at: number
  readonly passedChecks: number
  readonly failedChecks: number
  readonly workerErrors?: number
  readonly clientErrors?: number
  readonly deployLagMinutes?: number
  readonly p95LatencyMs?: number
}

type TrailTone = 'danger' | 'warning' | 'healthy'

export type TrailGroup = {
  readonly id: string
  readonly label: string
  readonly shortRow: string
  readonly ageLabel: string
  readonly tone: TrailTone
  readonly statusText: string
  readonly headline: string
  readonly submeta: string
  /** Newest first. */
  readonly entries: readonly TrailEntry[]
  readonly totalAdditions: number
  readonly totalDeletions: number
  readonly pulse?: PulseRow
}

const PULSE_COVERS_MS = HOUR_MS / 2

/** How main is doing: a group for each pulse, or without any pulse by the state of the changes. */
export function groupTrail(
  given: readonly TrailEntry[],
  now: number,
  projects = 1,
  pulses: readonly PulseRow[] = [],
): readonly TrailGroup[] {
  const entries = given.toSorted((a, b) => b.record.at - a.record.at)
  if (pulses.length > 0) {
    return pulses.toSorted((a, b) => b.at - a.at).map(pulse => pulseTrailGroup(pulse, entries, now, projects))
  }
  const attention = entries.filter(entry => entry.failedChecks > 0 || hasReview(entry, 'changes_requested'))
  const others = entries.filter(entry => !attention.includes(entry))
  const hasVerified = others.some(entry => hasReview(entry, 'passed'))
  const isRecent = (entry: TrailEntry) => (hasVerified ? !hasReview(entry, 'passed') : entry.record.at >= now - HOUR_MS)

  const groups = [
    summaryTrailGroup('attention', 'Needs attention', attention, now, projects),
    summaryTrailGroup('recent', 'Recent on main', others.filter(isRecent), now, projects),
    summaryTrailGroup(
      'verified',
      hasVerified ? 'Verified on main' : 'Earlier on main',
      others.filter(entry => !isRecent(entry)),
      now,
      projects,
    ),
  ]
  const filled = groups.filter(group => group.entries.length > 0)
  return filled.length > 0 ? filled : groups.slice(1, 2)
}

const hasReview = ({ record }: TrailEntry, status: 'passed' | 'changes_requested') =>
  record.reviews.some(review => review.status === status)

function summaryTrailGroup(
  id: string,
  label: string,
  entries: readonly TrailEntry[],
  now: number,
  projects: number,
): TrailGroup {
  const failing = entries.filter(({ failedChecks }) => failedChecks > 0).length
  const followUps = entries.filter(entry => hasReview(entry, 'changes_requested')).length
  const across = `Across ${counted(projects, 'project')}`
  const [newest] = entries
  const group = { id, label, entries, ...totals(entries), ...summaryStatus(failing, followUps) }
  if (!newest) {
    const headline = 'No changes landed on main yet'
    return { ...group, shortRow: 'No landed changes', ageLabel: 'Now', headline, submeta: across }
  }
  const age = shortAge(newest.record.at, now)
  return {
    ...group,
    shortRow: counted(entries.length, 'change'),
    ageLabel: age,
    headline:
      failing > 0
        ? `${counted(failing, 'change has', 'changes have')} failing checks on main`
        : followUps > 0
          ? `${counted(followUps, 'change has', 'changes have')} follow-up findings`
          : `${counted(entries.length, 'change')} in ${label.toLowerCase()}`,
    submeta: `Latest landed ${age} ago · ${across}`,
  }
}

function summaryStatus(failing: number, followUps: number): Pick<TrailGroup, 'tone' | 'statusText'> {
  if (failing > 0) return { tone: 'danger', statusText: `${counted(failing, 'check')} failed on main` }
  if (followUps > 0) return { tone: 'warning', statusText: counted(followUps, 'follow-up note') }
  return { tone: 'healthy', statusText: 'Healthy' }
}

const pulseLabels = { timer: '30m timer', deploy: 'Deploy check', alert: 'Alert check' } as const

function pulseTrailGroup(pulse: PulseRow, all: readonly TrailEntry[], now: number, projects: number): TrailGroup {
  const { at, passedChecks: passed, failedChecks: failed, sha } = pulse
  const label = pulseLabels[pulse.cause]
  const age = shortAge(at, now)
  const entries = all.filter(
    ({ id, record }) => pulse.changeIds.includes(id) || (record.at >= at - PULSE_COVERS_MS && record.at <= at),
  )
  const checks = passed + failed > 0 ? `${passed}/${passed + failed} checks` : 'Healthy'
  return {
    id: `pulse:${pulse.id}`,
    label,
    shortRow: failed > 0 ? `${failed} failed` : checks,
    ageLabel: age,
    ...pulseStatus(pulse),
    headline: pulse.summary,
    submeta: [`${label} ran ${age} ago`, sha && shortSha(sha), `Across ${counted(projects, 'project')}`]
      .filter(Boolean)
      .join(' · '),
    entries,
    ...totals(entries),
    pulse,
  }
}

function pulseStatus({ status, failedChecks }: PulseRow): Pick<TrailGroup, 'tone' | 'statusText'> {
  if (status === 'failing') return { tone: 'danger', statusText: counted(failedChecks || 1, 'failing check') }
  if (status === 'warning') return { tone: 'warning', statusText: 'Needs attention' }
  return { tone: 'healthy', statusText: 'Healthy' }
}

const totals = (entries: readonly TrailEntry[]) => ({
  totalAdditions: entries.reduce((sum, { additions }) => sum + additions, 0),
  totalDeletions: entries.reduce((sum, { deletions }) => sum + deletions, 0),
})
