import { triggerRecords } from '#modules/trigger/records.ts'
import { useRecordsView } from '#src/records/records-binding.tsx'
import type { TimelinePlace } from '../timeline/project-place.ts'
import { EventRow } from './event-row.tsx'
import { failedRunLook } from './failed-run-look.ts'
import { RecordNotice } from './record-notice.tsx'

type FailedRunRowProps = { readonly id: string; readonly place: TimelinePlace }

export function FailedRunRow({ id, place }: FailedRunRowProps) {
  const { data, status } = useRecordsView(triggerRecords, 'listFirings', { placeId: place.projectId })
  const firing = data?.find(known => known.id === id)
  const look = firing && failedRunLook(firing, place.personName(firing.actedFor))
  if (!look) return <RecordNotice status={status} />
  return (
    <EventRow time={look.time} state={look.state} body={<span>{look.why}</span>}>
      {look.line}
    </EventRow>
  )
}
