import { connectorRecords } from '#modules/connector/records.ts'
import { useRecords } from '#src/records/records-binding.tsx'
import { useRows } from '#src/records/use-rows.ts'
import { RecordActor } from '../system-rows/record-line.tsx'
import { PlainEventRow } from '../timeline-rows/event-row.tsx'
import { RecordNotice } from '../timeline-rows/record-notice.tsx'
import type { TimelinePlace } from './project-place.ts'

type ConnectorOffRowProps = { readonly id: string; readonly by: string | undefined; readonly place: TimelinePlace }

export function ConnectorOffRow({ id, by, place }: ConnectorOffRowProps) {
  const { collections } = useRecords(connectorRecords)
  const { data, status } = useRows(collections.Connector, { id })
  const [connector] = data
  if (!connector) return <RecordNotice status={status} />
  return (
    <PlainEventRow>
      <RecordActor>{by === undefined ? 'Someone' : place.personName(by)}</RecordActor> turned off {connector.name} for
      this thread.
    </PlainEventRow>
  )
}
