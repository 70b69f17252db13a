import { type ReactNode, useState } from 'react'
import { persistence } from '#src/backend/backend.ts'
import { RecordsProvider } from '#src/records/records-binding.tsx'
import type { fakeBackend } from '#src/records/testing/fake-backend.ts'
import { ModulesConnectionContext } from '../modules-live.tsx'

type FakeModulesProps = {
  readonly backend: Pick<ReturnType<typeof fakeBackend>, 'client' | 'transport'>
  readonly viewerId?: string
  readonly children: ReactNode
}

/** Puts a fake backend in the place of `ModulesLive`. Nothing is stored. */
export function FakeModules({ backend, viewerId, children }: FakeModulesProps) {
  const [connection] = useState(() => ({ ...backend, persistence }))
  const { client, transport } = connection
  return (
    <ModulesConnectionContext value={connection}>
      <RecordsProvider client={client} transport={transport} viewerId={viewerId}>
        {children}
      </RecordsProvider>
    </ModulesConnectionContext>
  )
}
