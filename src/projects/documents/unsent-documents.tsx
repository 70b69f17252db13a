import { Suspense } from 'react'
import { lateScreen } from '#design/states/late-screen.tsx'
import { useMountEffect } from '#src/lib/use-effects.ts'
import { useStore } from '#src/lib/use-store.ts'
import { findUnsentDocs, unsentDocs } from './unsent-docs.ts'

const UnsentDocument = lateScreen(async () => (await import('./unsent-document.tsx')).UnsentDocument)

/** Sends what was written into documents without a connection, wherever the person is by then. */
export function UnsentDocuments() {
  useMountEffect(findUnsentDocs)
  return (
    <Suspense>
      {useStore(unsentDocs).map(doc => (
        <UnsentDocument key={`${doc.projectId}:${doc.id}`} {...doc} />
      ))}
    </Suspense>
  )
}
