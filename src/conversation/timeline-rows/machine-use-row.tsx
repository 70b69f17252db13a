import { environmentRecords } from '#modules/environment/records.ts'
import { useRecordsView } from '#src/records/records-binding.tsx'
import { EventRow } from './event-row.tsx'
import { RecordNotice } from './record-notice.tsx'

type MachineUseRowProps = { readonly id: string; readonly placeId: string }

/** A thread used a machine without asking first. */
export function MachineUseRow({ id, placeId }: MachineUseRowProps) {
  const { data, status } = useRecordsView(environmentRecords, 'listMachineUses', { placeId })
  const use = data?.find(known => known.id === id)
  if (!use) return <RecordNotice status={status} />
  const body = (
    <>
      <span>{use.why}</span>
      {use.cost && <span>{use.cost}</span>}
    </>
  )
  return (
    <EventRow time={use.at} body={body}>
      Using {use.machine}
    </EventRow>
  )
}
