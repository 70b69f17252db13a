import { outputRecords } from '#modules/output/records.ts'
import { readMarkdown } from '#src/lib/markdown-document.ts'
import { useMountEffect } from '#src/lib/use-effects.ts'
import { usePersistence, useRecords } from '#src/records/records-binding.tsx'
import { openLiveDocConnection } from './live-doc-connection.ts'
import { dropLocalCopy } from './live-doc-local-copy.ts'
import { liveDocUrl } from './live-doc-url.ts'
import { findUnsentDocs, noteUnsentDoc, returnAtSessionEnd, returnDoc } from './unsent-docs.ts'

type UnsentDocumentProps = { readonly projectId: string; readonly id: string }

/** Brings the local copy of a document to the service, and keeps the text as a revision. */
export function UnsentDocument({ projectId, id }: UnsentDocumentProps) {
  const { commands } = useRecords(outputRecords)
  const persistence = usePersistence()
  useMountEffect(() => {
    const docKey = `${projectId}:${id}`
    const connection = openLiveDocConnection({
      url: liveDocUrl(projectId, id),
      docKey,
      persistence,
      initialUser: { id: '', name: '', color: '' },
      initialCanWrite: true,
    })
    connection.awareness.setLocalState(null) // nobody is in it
    const stop = connection.subscribe(() => {
      const { delivered, caughtUp, canWrite, refused } = connection.getSnapshot()
      if (refused) return showText()
      if (!delivered || !caughtUp) return
      stop()
      noteUnsentDoc({ projectId, id }, false)
      const content = readMarkdown(connection.doc)
      if (canWrite) commands.update({ projectId, id, content, source: 'live' })
      findUnsentDocs()
    })
    const showText = () => {
      stop()
      returnDoc({ projectId, id }, readMarkdown(connection.doc), 'You can’t open this document any more')
      dropLocalCopy(persistence, docKey)
      findUnsentDocs()
    }
    connection.connect()
    const stopReturning = returnAtSessionEnd({ projectId, id }, () => readMarkdown(connection.doc))
    return () => {
      stopReturning()
      stop()
      void connection.destroy()
    }
  })
  return null
}
