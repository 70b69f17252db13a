import type { Output } from '#modules/output/data.ts'
import { PlaceTimelineRow } from '#src/conversation/timeline/place-timeline-row.tsx'
import type { TimelineEntry } from '#src/conversation/timeline/timeline-record.ts'
import { OutputRow } from '../library/output-row.tsx'
import type { ProjectRecordRow } from './chat-runs.ts'

type RecordSources = {
  readonly projectId: string
  readonly records: readonly TimelineEntry[]
  /** Threads that came back from being set aside. */
  readonly backs: readonly Pick<TimelineEntry, 'id' | 'at'>[]
  readonly outputs: readonly Output[]
  readonly now: Date
  readonly openingId: string | undefined
  readonly openOutput: (output: Output) => void
}

/** What happened in a project beside its chat, oldest first. What threads made shows in them. */
export function projectRecordRows(sources: RecordSources): readonly ProjectRecordRow[] {
  const { projectId, records, backs, outputs, now, openingId, openOutput } = sources
  const entries: readonly TimelineEntry[] = [
    ...records,
    ...backs.map(({ id, at }) => ({ kind: 'threadBack' as const, id, at })),
  ]
  const rows: readonly ProjectRecordRow[] = [
    ...entries.map(({ kind, id, at, placeId }) => ({
      key: `${kind}:${id}`,
      kind: kind === 'ask' ? ('open-ask' as const) : ('other' as const),
      at,
      node: <PlaceTimelineRow record={{ kind, id, placeId, project: projectId }} />,
    })),
    ...outputs
      .filter(({ threadId }) => threadId === undefined)
      .map(output => ({
        key: `output:${output.id}`,
        kind: 'other' as const,
        at: Date.parse(output.createdAt),
        node: <OutputRow output={output} now={now} busy={output.id === openingId} onOpen={openOutput} />,
      })),
  ]
  return rows.toSorted((a, b) => a.at - b.at || (a.key < b.key ? -1 : 1))
}
