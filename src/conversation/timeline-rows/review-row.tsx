import type { Round } from '#modules/review/data.ts'
import { RecordActor } from '../system-rows/record-line.tsx'
import type { TimelinePlace } from '../timeline/project-place.ts'
import { EventRow } from './event-row.tsx'
import { RecordNotice } from './record-notice.tsx'
import { reviewRoundLook } from './review-round-look.ts'

type ReviewRowProps = { readonly round: Round | undefined; readonly place: TimelinePlace }

/** What the review of a thread's pull request found. */
export function ReviewRow({ round, place }: ReviewRowProps) {
  if (!round) return <RecordNotice status="error" />
  const { title, state, findings, summary } = reviewRoundLook(round, place.threadPath)
  const body = summary ? (
    <span>{summary}</span>
  ) : (
    findings.map(({ number, label, text }) => (
      <span key={number}>
        {number}. {label && <RecordActor>{label}: </RecordActor>}
        {text}
      </span>
    ))
  )
  return (
    <EventRow time={round.reportedAt} state={state} body={body}>
      {title.lead}
      <RecordActor render={<a href={title.href} />}>{title.ref}</RecordActor>
    </EventRow>
  )
}
