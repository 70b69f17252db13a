import { useMemo } from 'react'
import type { Thread } from '#modules/thread/data.ts'
import { threadRecords } from '#modules/thread/records.ts'
import { useRecords } from '#src/records/records-binding.tsx'
import { useRows } from '#src/records/use-rows.ts'
import { isHiddenSideQuestion } from './side-questions.ts'

/** Times are milliseconds. */
export type ProjectThreadRow = Pick<Thread, 'id' | 'title' | 'state'> & {
  readonly updatedAt: number
  readonly lastActiveAt?: number
  readonly record: Thread
}

/** A project's threads, the newest first. Side questions that only ask stand apart. */
export function useProjectThreads(projectId: string) {
  const { collections } = useRecords(threadRecords)
  const { data, status } = useRows(collections.Thread, { projectId })
  const [rows, sideQuestions] = useMemo(() => {
    const all = data.toSorted((a, b) => b.createdAt.localeCompare(a.createdAt) || a.id.localeCompare(b.id)).map(toRow)
    const isHidden = ({ record }: ProjectThreadRow) => isHiddenSideQuestion(record)
    return [all.filter(row => !isHidden(row)), all.filter(isHidden)]
  }, [data])
  return {
    rows,
    sideQuestions,
    loading: status === 'loading',
    failed: status === 'error' && rows.length === 0,
    retry: () => collections.Thread.restart(),
  }
}

export const useProjectThreadRows = (projectId: string): readonly ProjectThreadRow[] =>
  useProjectThreads(projectId).rows

function toRow(record: Thread): ProjectThreadRow {
  const { id, title, state, updatedAt, lastActiveAt } = record
  return {
    id,
    title,
    state,
    updatedAt: Date.parse(updatedAt),
    ...(lastActiveAt && { lastActiveAt: Date.parse(lastActiveAt) }),
    record,
  }
}
