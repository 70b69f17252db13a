import type { Change } from '#modules/change/data.ts'
import { shortSha } from './commit-links.ts'

/** What the screens show of a change. */
export type LandedRecord = {
  readonly id: string
  readonly key: string
  readonly title: string
  /** Markdown: the story of the change, then its diff. */
  readonly detail: string
  readonly status: 'merged' | 'attention' | 'reverted'
  readonly url?: string
  readonly revision: string
  readonly by: string
  readonly at: number
  readonly reviews: readonly LandedReview[]
}

export type LandedReview = {
  readonly by: string
  readonly at: number
  readonly revision: string
  readonly evidence: string
  readonly status: 'passed' | 'changes_requested'
}

export type ChangeCheck = {
  readonly id: string
  readonly title: string
  readonly detail: string
  readonly status: 'passed' | 'failed'
}

export type TriageNote = { readonly label: string; readonly summary: string; readonly needsReview: boolean }

export type IncidentNote = {
  readonly status: NonNullable<Change['incident']>['status']
  readonly holder: string
  readonly botId?: string
  readonly summary: string
}

export function toLandedRecord(change: Change): LandedRecord {
  const { id, title, sha, url, pullRequestNumber, pullRequestUrl, landedBy, landedAt } = change
  const address = pullRequestUrl ?? url
  return {
    id,
    key: pullRequestNumber === undefined ? id : `#${pullRequestNumber}`,
    title,
    detail: changeDetailMarkdown(change),
    status: landedStatus(change),
    ...(address && { url: address }),
    revision: sha,
    by: landedBy,
    at: timeOf(landedAt),
    reviews: reviewsOf(change),
  }
}

/** A time that can't be read counts as now. */
export const timeOf = (text: string): number => {
  const time = Date.parse(text)
  return Number.isNaN(time) ? Date.now() : time
}

export const landedStatus = ({ state }: Pick<Change, 'state'>): LandedRecord['status'] =>
  state === 'reverted' || state === 'attention' ? state : 'merged'

function reviewsOf({ state, triage, updatedAt, sha, findings, base }: Change): LandedReview[] {
  if (state !== 'verified' && state !== 'attention') return []
  const told = findings.map(({ summary }) => summary).join('; ')
  return [
    {
      by: triage?.model ?? 'checks',
      at: timeOf(updatedAt),
      revision: sha,
      evidence: told || (triage?.summary ?? `Verified on ${base}.`),
      status: state === 'verified' ? 'passed' : 'changes_requested',
    },
  ]
}

export function changeDetailMarkdown({ summary, guide, findings, files }: Change): string {
  const chapters = guide?.chapters.map(({ title, prose, files: paths }) =>
    joined([`## ${title}`, prose, paths.length > 0 && `Touches ${paths.map(path => `\`${path}\``).join(', ')}.`]),
  )
  return joined([
    summary.trim(),
    guide?.whatLanded.map(point => `- ${point}`).join('\n'),
    ...(chapters ?? []),
    findings.length > 0 && `## Findings\n\n${findings.map(findingLine).join('\n')}`,
    files.length > 0 && `\`\`\`diff\n${files.map(fileDiff).join('\n')}\n\`\`\``,
  ])
}

const joined = (parts: readonly (string | false | undefined)[]) => parts.filter(Boolean).join('\n\n')

function findingLine({ severity, summary, path, line }: Change['findings'][number]) {
  const place = path && ` (\`${path}${line === undefined ? '' : `:${line}`}\`)`
  return `- **${severity}**: ${summary}${place ?? ''}`
}

function fileDiff({ path, patch, additions, deletions }: Change['files'][number]) {
  const hunk = patch?.trim() ? patch : `@@ -1,${Math.max(1, deletions)} +1,${Math.max(1, additions)} @@`
  return `diff --git a/${path} b/${path}\n--- a/${path}\n+++ b/${path}\n${hunk}`
}

export function changeChecks({ id, state, sha, base, findings }: Change): ChangeCheck[] {
  if (state !== 'verified' && state !== 'attention') return []
  const isVerified = state === 'verified'
  return [
    {
      id: `change-check:${id}`,
      title: isVerified ? 'Trunk verification passed' : 'Trunk verification flagged findings',
      detail:
        findings.map(({ severity, summary }) => `${severity}: ${summary}`).join('\n') ||
        `Verified commit ${shortSha(sha)} on ${base}.`,
      status: isVerified ? 'passed' : 'failed',
    },
  ]
}

export function triageLabel({ triage }: Pick<Change, 'triage'>): TriageNote | undefined {
  if (!triage) return undefined
  const model = triage.model.toLowerCase()
  const label =
    ['Marlo', 'Tesk'].find(name => model.includes(name.toLowerCase())) ??
    (model === 'pre-merge-review' ? 'Pre-merge review' : 'Triage')
  return { label, summary: triage.summary, needsReview: triage.needsReview }
}

export function incidentNote(
  { incident }: Pick<Change, 'incident'>,
  nameOf: (id: string) => string,
): IncidentNote | undefined {
  if (!incident) return undefined
  const { status, botId, claimedBy, summary } = incident
  return { status, holder: nameOf(botId ?? claimedBy), ...(botId && { botId }), summary }
}
