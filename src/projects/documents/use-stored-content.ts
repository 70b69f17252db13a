import { useState } from 'react'
import type { Output, OutputContent } from '#modules/output/data.ts'
import { outputRecords } from '#modules/output/records.ts'
import { useDepsEffect } from '#src/lib/use-effects.ts'
import { useRecords } from '#src/records/records-binding.tsx'

/** The text of the newest revision. A doc lives in its editor, so its text is read again only while somebody compares. */
export function useStoredContent({ projectId, id, kind, version }: Output, isComparing: boolean) {
  const { views } = useRecords(outputRecords)
  const [stored, setStored] = useState<OutputContent>()
  const [hasFailed, setFailed] = useState(false)

  useDepsEffect([projectId, id, version, isComparing], () => {
    if (stored && !hasFailed && (stored.version === version || (kind === 'doc' && !isComparing))) return
    let isCurrent = true
    const read = views.read({ projectId, id })
    const take = async () => {
      await read.refresh()
      if (!isCurrent) return
      const { status, data } = read.getSnapshot()
      const isRead = status === 'ready' && data !== undefined
      setFailed(!isRead)
      if (isRead) setStored(data)
    }
    void take()
    return () => void (isCurrent = false)
  })
  return { content: stored?.content, hasFailed }
}
