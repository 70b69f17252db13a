import { buildReadingGuide } from '../record/reading-guide.ts'
import type { IncidentNote, LandedRecord } from '../record/landed-record.ts'

/** A landed change as a list tells it. */
export type TrailEntry = {
  readonly id: string
  readonly projectId: string
  readonly projectName: string
  readonly record: LandedRecord
  readonly authorName: string
  readonly summary: string
  readonly additions: number
  readonly deletions: number
  readonly failedChecks: number
  readonly incidentHolder?: string
  readonly incidentSummary?: string
}

export function toTrailEntry(
  projectId: string,
  projectName: string,
  record: LandedRecord,
  authorName: string,
  failedChecks = 0,
  incident?: Pick<IncidentNote, 'holder' | 'summary'>,
): TrailEntry {
  const { summaryParagraphs, summaryBullets, totalAdditions, totalDeletions } = buildReadingGuide(record)
  return {
    id: record.id,
    projectId,
    projectName,
    record,
    authorName,
    summary: summaryParagraphs[0] ?? summaryBullets[0] ?? record.title,
    additions: totalAdditions,
    deletions: totalDeletions,
    failedChecks,
    ...(incident && { incidentHolder: incident.holder, incidentSummary: incident.summary }),
  }
}
