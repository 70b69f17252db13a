import type { ReactNode } from 'react'
import { formatWhen } from '#src/lib/time/format-when.ts'
import { RecordDetail, RecordLine, RecordMeta, RecordSentence, RecordTime } from '../system-rows/record-line.tsx'

/** When a record's row says that it happened. */
export type When = ReturnType<typeof formatWhen>
export const whenOf = (time: string): When => formatWhen(time, new Date())

type EventRowProps = {
  readonly time: When
  /** How it stands, in few words. */
  readonly state?: string
  /** What the line opens to show. */
  readonly body: ReactNode
  /** The sentence that is always seen. */
  readonly children: ReactNode
}

/** Something that happened in a project, on one line that opens. */
export const EventRow = ({ time, state, body, children }: EventRowProps) => (
  <RecordLine>
    <RecordSentence time={time.label}>
      {children}
      {state && <RecordMeta>{state}</RecordMeta>}
    </RecordSentence>
    <RecordDetail>
      {body}
      <EventTime time={time} />
    </RecordDetail>
  </RecordLine>
)

type PlainRowProps = Partial<Pick<EventRowProps, 'time'>> & Pick<EventRowProps, 'children'>

/** The same with nothing to open. */
export const PlainEventRow = ({ time, children }: PlainRowProps) => (
  <RecordLine plain>
    <RecordSentence>
      {children}
      {time && (
        <RecordMeta>
          <EventTime time={time} />
        </RecordMeta>
      )}
    </RecordSentence>
  </RecordLine>
)

const EventTime = ({ time: { dateTime, label, full } }: Pick<EventRowProps, 'time'>) => (
  <RecordTime dateTime={dateTime} full={full}>
    {label}
  </RecordTime>
)
