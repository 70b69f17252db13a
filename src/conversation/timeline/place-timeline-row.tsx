import type { MouseEvent } from 'react'
import { isPlainClick } from '#src/navigation/navigation.ts'
import { AskRow } from '../asks/ask-row.tsx'
import { BackgroundMessageRow } from '../timeline-rows/background-message-row.tsx'
import { FailedRunRow } from '../timeline-rows/failed-run-row.tsx'
import { MachineUseRow } from '../timeline-rows/machine-use-row.tsx'
import { RecordNotice } from '../timeline-rows/record-notice.tsx'
import { ReviewRow } from '../timeline-rows/review-row.tsx'
import { ConnectorOffRow } from './connector-off-row.tsx'
import { MirrorRow } from './mirror-row.tsx'
import type { TimelinePlace } from './project-place.ts'
import { ThreadBackRow } from './thread-back-row.tsx'
import type { TimelineRecord } from './timeline-record.ts'
import { useTimelinePlace } from './use-timeline-place.ts'

type PlaceTimelineRowProps = {
  readonly record: TimelineRecord
  /** It stands in the thread that it is about. */
  readonly inThread?: boolean
}

/** Something in a place's timeline that isn't a message. */
export function PlaceTimelineRow({ record, inThread = false }: PlaceTimelineRowProps) {
  const place = useTimelinePlace(record.project, inThread)
  const followLink = (event: MouseEvent) => {
    const link = event.target instanceof Element && event.target.closest('a')
    const href = link && linkWithin(link)
    if (!href || !isPlainClick(event)) return
    event.preventDefault()
    place.open(href)
  }
  return (
    // oxlint-disable-next-line jsx-a11y/click-events-have-key-events, jsx-a11y/no-static-element-interactions -- for clicks on the links in it
    <div onClick={followLink}>
      <Row record={record} place={place} />
    </div>
  )
}

/** Where a link leads to in the application. */
function linkWithin(link: HTMLAnchorElement): string | undefined {
  const [href, target] = [link.getAttribute('href') ?? '', link.getAttribute('target')]
  const isOwn = href.startsWith('/') && !href.startsWith('//')
  return isOwn && !link.hasAttribute('download') && (!target || target === '_self') ? href : undefined
}

function Row({ record, place }: { readonly record: TimelineRecord; readonly place: TimelinePlace }) {
  const { kind, id, placeId = record.project, round, by } = record
  switch (kind) {
    case 'ask':
      return <AskRow id={id} placeId={record.placeId} place={place} />
    case 'backgroundMessage':
      return <BackgroundMessageRow id={id} place={place} />
    case 'machineUse':
      return <MachineUseRow id={id} placeId={placeId} />
    case 'review':
      return <ReviewRow round={round} place={place} />
    case 'mirrorRow':
      return <MirrorRow id={id} place={place} />
    case 'failedRun':
      return <FailedRunRow id={id} place={place} />
    case 'connectorOff':
      return <ConnectorOffRow id={id} by={by} place={place} />
    case 'threadBack':
      return <ThreadBackRow id={id} place={place} />
    default:
      return <RecordNotice status="error" />
  }
}
