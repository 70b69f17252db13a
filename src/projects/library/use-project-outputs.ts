import { useMemo } from 'react'
import type { Output } from '#modules/output/data.ts'
import { outputRecords } from '#modules/output/records.ts'
import { useRecords } from '#src/records/records-binding.tsx'
import { useRows } from '#src/records/use-rows.ts'

/** What was made in a project, or in one of its threads, newest first. */
export function useProjectOutputs(projectId: string, threadId?: string): readonly Output[] {
  const { collections } = useRecords(outputRecords)
  const { data } = useRows(collections.Output, { projectId })
  return useMemo(
    () => data.filter(output => threadId === undefined || output.threadId === threadId).sort(newestFirst),
    [data, threadId],
  )
}

const newestFirst = (a: Output, b: Output) => compareText(b.createdAt, a.createdAt) || compareText(b.id, a.id)
const compareText = (a: string, b: string) => (a < b ? -1 : Number(a > b))
