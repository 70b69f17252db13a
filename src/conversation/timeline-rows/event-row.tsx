import type { ReactNode } from 'react'
import { useToday } from '#src/lib/time/clock.ts'
import { RecordDetail, RecordLine, RecordMeta, RecordSentence, RecordTime } from '../system-rows/record-line.tsx'
import { formatWhen } from '#src/lib/time/format-when.ts'

type EventRowProps = {
  /** In ISO. */
  readonly time: string
  /** How it stands, in few words. */
  readonly state?: string
  /** What the line opens to show. */
  readonly body: ReactNode
  /** The sentence that is always seen. */
  readonly children: ReactNode
}

/** Something that happened in a project, on one line that opens. */
export function EventRow({ time, state, body, children }: EventRowProps) {
  const { label, dateTime, full } = formatWhen(time, useToday())
  return (
    <RecordLine>
      <RecordSentence time={label}>
        {children}
        {state && <RecordMeta>{state}</RecordMeta>}
      </RecordSentence>
      <RecordDetail>
        {body}
        <RecordTime dateTime={dateTime}>{full}</RecordTime>
      </RecordDetail>
    </RecordLine>
  )
}

type PlainRowProps = Partial<Pick<EventRowProps, 'time'>> & Pick<EventRowProps, 'children'>

/** The same with nothing to open. */
export const PlainEventRow = ({ time, children }: PlainRowProps) => (
  <RecordLine plain>
    <RecordSentence>
      {children}
      {time && <EventTime time={time} />}
    </RecordSentence>
  </RecordLine>
)

function EventTime({ time }: Pick<EventRowProps, 'time'>) {
  const { label, dateTime, full } = formatWhen(time, useToday())
  return (
    <RecordMeta>
      <RecordTime dateTime={dateTime} full={full}>
        {label}
      </RecordTime>
    </RecordMeta>
  )
}
