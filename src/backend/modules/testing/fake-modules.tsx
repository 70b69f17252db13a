import { type ReactNode, useState } from 'react'
import { randomId } from '#core/random-id.ts'
import { RecordsProvider } from '#src/records/records-binding.tsx'
import type { fakeBackend } from '#src/records/testing/fake-backend.ts'
import { createLiveRecordsStore } from '#src/store/create-live-records-store.ts'
import { ModulesConnectionContext } from '../modules-live.tsx'

type FakeModulesProps = {
  readonly backend: Pick<ReturnType<typeof fakeBackend>, 'client' | 'transport'>
  readonly viewerId?: string
  readonly children: ReactNode
}

/** Puts a fake backend in the place of `ModulesLive`, with an empty store of its own. */
export function FakeModules({ backend, viewerId, children }: FakeModulesProps) {
  const [connection] = useState(() => ({
    client: backend.client,
    transport: backend.transport,
    persistence: createLiveRecordsStore({ dbName: randomId() }),
  }))
  const { client, transport } = connection
  return (
    <ModulesConnectionContext value={connection}>
      <RecordsProvider client={client} transport={transport} viewerId={viewerId}>
        {children}
      </RecordsProvider>
    </ModulesConnectionContext>
  )
}
