import { MwStack } from '#design/layout/stacks.tsx'
import { Note } from '#design/type/text.tsx'
import type { Thread } from '#modules/thread/data.ts'
import { threadRecords } from '#modules/thread/records.ts'
import { RecordActor } from '#src/conversation/system-rows/record-line.tsx'
import { PlainEventRow } from '#src/conversation/timeline-rows/event-row.tsx'
import { threadPath } from '#src/navigation/thread-paths.ts'
import { useRecords } from '#src/records/records-binding.tsx'
import { useRows } from '#src/records/use-rows.ts'

type ThreadOriginProps = {
  readonly thread: Thread
  readonly brief: string | undefined
  readonly projectName: string
}

/** Where a thread comes from, and what it was asked to do. */
export const ThreadOrigin = ({ thread, brief, projectName }: ThreadOriginProps) => (
  <>
    {thread.cameFrom && <OriginLine {...thread.cameFrom} />}
    {brief?.trim() && (
      <MwStack gap={1}>
        <PlainEventRow time={thread.createdAt}>
          <RecordActor>{projectName || 'The project'}</RecordActor> sent the brief
        </PlainEventRow>
        <Note>{brief}</Note>
      </MwStack>
    )}
  </>
)

function OriginLine({ threadId, kind }: NonNullable<Thread['cameFrom']>) {
  const { collections } = useRecords(threadRecords)
  const [origin] = useRows(collections.Thread, { id: threadId }).data
  return (
    <PlainEventRow>
      {kind === 'fork' ? 'Forked from ' : 'Side question from '}
      {/* A link to one that was removed would lead out of the project. */}
      <RecordActor render={origin && <a href={threadPath(threadId)} />}>
        {origin?.title ?? 'another thread'}
      </RecordActor>
    </PlainEventRow>
  )
}
