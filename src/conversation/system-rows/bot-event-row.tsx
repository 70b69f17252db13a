import type { ReactNode } from 'react'
import { MwIcon } from '#design/icons/icon.tsx'
import { MwMessageNotice, MwMessageNoticeStrong, MwMessageNoticeText } from '#design/message/notice.tsx'
import { formatClockTime, formatDateTime } from '#src/lib/time/format-time.ts'
import { MemberAvatar } from '#src/people/avatars/member-avatar.tsx'
import type { BotEvent } from '../message-row/row-message.ts'
import { RecordActor, RecordDetail, RecordLine, RecordSentence, RecordTime } from './record-line.tsx'

type BotEventRowProps = {
  readonly event: BotEvent
  /** In epoch milliseconds. */
  readonly at?: number
  /** The request can be read elsewhere. */
  readonly requestSaved?: boolean
  /** Stands behind the sentence. */
  readonly children?: ReactNode
}

/** A bot was made or left, or a project or thread began. */
export function BotEventRow({ event, at, requestSaved = false, children }: BotEventRowProps) {
  if (event.kind === 'spawned' && event.lead && event.prompt && !children)
    return <ThreadStartRecord event={event} at={at} />
  const icon = event.member ? (
    <MemberAvatar member={event.member} size="extraSmall" />
  ) : (
    <MwIcon name={event.kind === 'spawned' ? 'bot' : 'close'} size="small" />
  )
  return (
    <MwMessageNotice size="small">
      <MwMessageNoticeText icon={icon}>
        <Sentence event={event} requestSaved={requestSaved} />
        {children && <> {children}</>}
      </MwMessageNoticeText>
    </MwMessageNotice>
  )
}

function Sentence({ event, requestSaved }: { readonly event: BotEvent; readonly requestSaved: boolean }) {
  const { kind, by, bot, from, project, lead, prompt, idle } = event
  const who = <MwMessageNoticeStrong>{by}</MwMessageNoticeStrong>
  const made = <MwMessageNoticeStrong>{bot}</MwMessageNoticeStrong>
  if (kind !== 'spawned') {
    return idle ? (
      <>{made} ended automatically. Its memory and sandbox are gone.</>
    ) : (
      <>
        {who} dismissed {made}. Its memory and sandbox are gone.
      </>
    )
  }
  const request = prompt && !requestSaved ? `: ${prompt}` : ''
  if (from) {
    return (
      <>
        {who} remixed <MwMessageNoticeStrong>{from}</MwMessageNoticeStrong> into {made}
        {request}
      </>
    )
  }
  if (project) return <>{who} started this project</>
  if (lead) {
    return (
      <>
        {who} started a thread: {prompt}
      </>
    )
  }
  return (
    <>
      {who} created a bot, {made}
      {request}
    </>
  )
}

type ThreadStartRecordProps = Pick<BotEventRowProps, 'event' | 'at'>

/** Opens to show what the thread is about. */
export const ThreadStartRecord = ({ event: { by, prompt }, at }: ThreadStartRecordProps) => (
  <MwMessageNotice size="small" icon={<MwIcon name="thread" size="small" />}>
    <RecordLine>
      <RecordSentence time={at === undefined ? undefined : formatClockTime(at)}>
        <RecordActor>{by}</RecordActor> started a thread
      </RecordSentence>
      <RecordDetail>
        <span>{prompt}</span>
        {at !== undefined && (
          <RecordTime dateTime={new Date(at).toISOString()} full={formatDateTime(at)}>
            {formatClockTime(at)}
          </RecordTime>
        )}
      </RecordDetail>
    </RecordLine>
  </MwMessageNotice>
)
