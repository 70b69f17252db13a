import { useState } from 'react'
import type { Output } from '#modules/output/data.ts'
import { outputRecords } from '#modules/output/records.ts'
import { useDepsEffect } from '#src/lib/use-effects.ts'
import { useRecords } from '#src/records/records-binding.tsx'

/** The text of the newest revision. A doc lives in its editor, so its text is read again only while somebody compares. */
export function useStoredContent({ projectId, id, kind, version }: Output, isComparing: boolean) {
  const { views } = useRecords(outputRecords)
  const [wanted, setWanted] = useState(version)
  const [content, setContent] = useState<string>()
  const [hasFailed, setFailed] = useState(false)
  if (wanted !== version && (kind === 'page' || isComparing)) setWanted(version)

  useDepsEffect([projectId, id, wanted], () => {
    let isCurrent = true
    const read = views.read({ projectId, id })
    const take = async () => {
      await read.refresh()
      if (!isCurrent) return
      const { status, data } = read.getSnapshot()
      const isRead = status === 'ready' && data !== undefined
      setFailed(!isRead)
      if (isRead) setContent(data.content)
    }
    void take()
    return () => void (isCurrent = false)
  })
  return { content, hasFailed }
}
