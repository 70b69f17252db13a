import type { ChangeCheck, LandedRecord } from '../record/landed-record.ts'

type Verdict = {
  readonly words: string
  readonly pill: 'danger' | 'warning' | 'active' | 'neutral'
  readonly badge: 'destructive' | 'warning' | 'success'
}

/** How a change stands on main, from its checks and its reviews. */
export function changeVerdict(
  { status, reviews }: Pick<LandedRecord, 'status' | 'reviews'>,
  checks: readonly ChangeCheck[],
): Verdict {
  const verdict = verdictOf(reviews, checks)
  return status === 'reverted' ? { ...verdict, words: 'Reverted on main' } : verdict
}

function verdictOf(reviews: LandedRecord['reviews'], checks: readonly ChangeCheck[]): Verdict {
  const states = [...checks, ...reviews].map(({ status }) => status)
  if (states.includes('failed')) return { words: 'Check failed on main', pill: 'danger', badge: 'destructive' }
  if (states.includes('changes_requested')) return { words: 'Needs attention', pill: 'warning', badge: 'warning' }
  if (states.includes('passed')) return { words: 'Verified on main', pill: 'active', badge: 'success' }
  return { words: 'Landed on main', pill: 'neutral', badge: 'success' }
}
