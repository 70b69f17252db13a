import type { ComponentType, ReactNode } from 'react'
import { MwStack } from '#design/layout/stacks.tsx'
import { PlaceTimelineRow } from '#src/conversation/timeline/place-timeline-row.tsx'
import { interleaveRecords, type ThreadRecordRow } from './thread-record-rows.ts'
import { useThreadRecords } from './use-thread-records.ts'

type MessageNode = { readonly key: string; readonly node: ReactNode; readonly at?: string }

type ThreadRecordsProps = {
  readonly projectId: string
  readonly threadId: string
  /** Shows while there is nothing else. */
  readonly empty?: ReactNode
  readonly chat: readonly MessageNode[]
  /** Lays out messages. */
  readonly Chat: ComponentType<{ readonly children: ReactNode }>
}

/** A thread's messages, and between them what else happened in it. */
export function ThreadRecords({ projectId, threadId, empty, chat, Chat }: ThreadRecordsProps) {
  const records = useThreadRecords(projectId, threadId)
  if (records.length === 0 && chat.length === 0) return empty
  return interleaveRecords(chat, records).map(run =>
    run.kind === 'chat' ? (
      <Chat key={`chat:${run.messages[0]?.key}`}>{run.messages.map(({ node }) => node)}</Chat>
    ) : (
      <RecordRows key={`records:${run.rows[0]?.key}`} rows={run.rows} />
    ),
  )
}

const RecordRows = ({ rows }: { readonly rows: readonly ThreadRecordRow[] }) => (
  <MwStack gap={2}>
    {rows.map(({ key, kind, record }) => (
      <div key={key} data-record={kind}>
        <PlaceTimelineRow record={record} inThread />
      </div>
    ))}
  </MwStack>
)
