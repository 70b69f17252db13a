import type { Thread } from '#modules/thread/data.ts'
import { RecordActor } from '#src/conversation/system-rows/record-line.tsx'
import { PlainEventRow } from '#src/conversation/timeline-rows/event-row.tsx'
import { lookUp } from '#src/lib/look-up.ts'
import { useMemberLook } from '#src/people/looks/member-look.ts'

type ThreadEndProps = { readonly thread: Thread; readonly projectName: string }

/** Why nothing goes on in a thread. */
export function ThreadEnd({ thread, projectName }: ThreadEndProps) {
  const { state, stoppedBy, updatedAt, resolvedIdle } = thread
  const lookOf = useMemberLook()
  if (state === 'done' && resolvedIdle) return <PlainEventRow>Resolved after a week with nothing new</PlainEventRow>
  if (state !== 'stopped' || !stoppedBy) return null
  const names: Readonly<Record<string, string>> = {
    person: lookOf(stoppedBy.id, 'Someone').name,
    coordinator: projectName || 'The project',
  }
  return (
    <PlainEventRow time={updatedAt}>
      <RecordActor>{lookUp(names, stoppedBy.kind) ?? 'Another thread'}</RecordActor> asked it to stop
    </PlainEventRow>
  )
}
