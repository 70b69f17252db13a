import { useMemo } from 'react'
import { isSetAside } from '#modules/thread/data.ts'
import { useMinuteClock } from '#src/lib/time/clock.ts'
import { threadPath } from '#src/navigation/thread-paths.ts'
import { type ProjectThreadRow, useProjectThreadRows } from './use-project-threads.ts'

/** A thread as a link. What doesn't apply is left out. */
export type ThreadLinkRow = Pick<ProjectThreadRow, 'id' | 'title' | 'updatedAt' | 'state'> & {
  readonly url: string
  readonly note?: string
  readonly back?: string
  readonly idle?: string
}

export function useThreadRows(projectId: string): readonly ThreadLinkRow[] {
  const rows = useProjectThreadRows(projectId)
  const minute = useMinuteClock()
  return useMemo(() => rows.map(row => toLink(row, minute)), [rows, minute])
}

export function toLink({ id, title, updatedAt, state, record }: ProjectThreadRow, minute: number): ThreadLinkRow {
  return {
    id,
    title,
    url: threadPath(id),
    updatedAt,
    state,
    ...(state === 'working' && !record.lastActiveAt && { note: 'Starting up' }),
    ...(isSetAside(record, minute) && { back: 'Set aside' }),
    ...(record.resolvedIdle && { idle: 'Resolved after a week with nothing new' }),
  }
}
