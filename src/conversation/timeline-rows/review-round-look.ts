import type { Round } from '#modules/review/data.ts'

const NOTHING_FOUND = 'Nothing to change. The review read the latest push and found no problems.'

/** How one reading of a pull request is told. */
export function reviewRoundLook(round: Round, threadLink: (threadId: string) => string) {
  const { outcome, findings, summary, number, reviewThreadId } = round
  const hasPassed = outcome === 'passed'
  const count = findings.length
  return {
    title: { lead: 'Review of ', ref: `#${number}`, href: threadLink(reviewThreadId) },
    state: hasPassed ? 'Nothing found' : `${count}\u{a0}${count === 1 ? 'finding' : 'findings'}`,
    findings: findings.map(finding => ({ ...finding, label: findingLabel(finding) })),
    summary: hasPassed ? summary || NOTHING_FOUND : '',
  }
}

function findingLabel({ severity, path, startLine, size }: Round['findings'][number]): string {
  const place = path && startLine !== undefined ? `${path}:${startLine}` : path
  return [severity, place, size === 'design' && 'Needs a decision'].filter(Boolean).join(' · ')
}

/** Each round once, as it was read last, oldest first. */
export const orderReviewRounds = (rounds: readonly Round[]): readonly Round[] =>
  [...new Map(rounds.map(round => [round.id, round])).values()].sort(
    (a, b) => compare(a.reportedAt, b.reportedAt) || compare(a.id, b.id),
  )

const compare = (a: string, b: string) => (a < b ? -1 : a > b ? 1 : 0)
