import { PlaceTimelineRow } from '#src/conversation/timeline/place-timeline-row.tsx'
import type { TimelineEntry } from '#src/conversation/timeline/timeline-record.ts'
import type { ProjectRecordRow } from './chat-runs.ts'

type RecordSources = {
  readonly projectId: string
  readonly records: readonly TimelineEntry[]
  /** Threads that came back from being set aside. */
  readonly backs: readonly Pick<TimelineEntry, 'id' | 'at'>[]
}

/** What happened in a project beside its chat, oldest first. */
export const projectRecordRows = ({ projectId, records, backs }: RecordSources): readonly ProjectRecordRow[] =>
  [...records, ...backs.map(({ id, at }) => ({ kind: 'threadBack' as const, id, at }))]
    .map(({ kind, id, at }) => ({
      key: `${kind}:${id}`,
      kind: kind === 'ask' ? ('open-ask' as const) : ('other' as const),
      at,
      node: <PlaceTimelineRow record={{ kind, id, project: projectId }} />,
    }))
    .sort((a, b) => a.at - b.at || (a.key < b.key ? -1 : 1))
