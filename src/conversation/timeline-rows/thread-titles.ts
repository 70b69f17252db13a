import { threadRecords } from '#modules/thread/records.ts'
import { useRecords } from '#src/records/records-binding.tsx'
import { useRows } from '#src/records/use-rows.ts'

/** Looks a project's threads up. Without a project, such as in a channel, nothing is read. */
export function useThreadTitles(projectId: string | undefined): (threadId: string) => string | undefined {
  const { collections } = useRecords(threadRecords)
  const { data } = useRows(collections.Thread, projectId === undefined ? undefined : { projectId })
  return threadId => data.find(({ id }) => id === threadId)?.title
}

/** Stands for a thread of another project, and for one that is gone. */
export const SOME_THREAD = 'A thread'
