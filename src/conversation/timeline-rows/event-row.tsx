import type { ReactNode } from 'react'
import { RecordDetail, RecordLine, RecordMeta, RecordSentence, RecordTime } from '../system-rows/record-line.tsx'
import type { When } from './when.ts'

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
      <RecordTime dateTime={time.dateTime}>{time.full}</RecordTime>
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
          <RecordTime dateTime={time.dateTime} full={time.full}>
            {time.label}
          </RecordTime>
        </RecordMeta>
      )}
    </RecordSentence>
  </RecordLine>
)
