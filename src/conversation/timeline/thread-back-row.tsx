import { threadRecords } from '#modules/thread/records.ts'
import { useRecords } from '#src/records/records-binding.tsx'
import { useRows } from '#src/records/use-rows.ts'
import { RecordActor } from '../system-rows/record-line.tsx'
import { PlainEventRow } from '../timeline-rows/event-row.tsx'
import { RecordNotice } from '../timeline-rows/record-notice.tsx'
import { SOME_THREAD } from '../timeline-rows/thread-titles.ts'
import type { TimelinePlace } from './project-place.ts'

type ThreadBackRowProps = { readonly id: string; readonly place: TimelinePlace }

export function ThreadBackRow({ id, place: { projectId, inThread, threadPath } }: ThreadBackRowProps) {
  const { collections } = useRecords(threadRecords)
  const { data, status } = useRows(collections.Thread, { id, projectId })
  const [thread] = data
  if (!thread?.backAt) return <RecordNotice status={status} />
  return (
    <PlainEventRow time={thread.backAt}>
      {inThread ? (
        'Back from being set aside'
      ) : (
        <>
          <RecordActor render={<a href={threadPath(id)} />}>{thread.title || SOME_THREAD}</RecordActor> is back from
          being set aside
        </>
      )}
    </PlainEventRow>
  )
}
