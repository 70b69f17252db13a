import { createContext, use, useEffect, useLayoutEffect, useReducer, useState, type ReactNode } from 'react'
import { doubtConnections, tryAgain } from '#live/try-again.ts'
import {
  backendUrl,
  createBackendClient,
  currentProfileId,
  notifyUnauthorized,
  persistence,
  setStreamDown,
} from '#src/backend/backend.ts'
import { onClockJump } from '#src/backend/clock-jump.ts'
import { useDocumentVisible } from '#src/backend/page-state.ts'
import { RecordsProvider } from '#src/records/records-binding.tsx'
import { LeftWrites } from './left-writes.ts'
import { showUnsent } from './unsent-notice.ts'

/** Commands, live topics and the local store of whoever is signed in. */
export type ModulesConnection = ReturnType<typeof connectModules>

/** Filled by `ModulesLive`, and by tests. */
export const ModulesConnectionContext = createContext<ModulesConnection | undefined>(undefined)

/** The one connection of everything below it to the backend's modules, for as long as somebody is signed in. */
export function ModulesLive({ children }: { readonly children: ReactNode }) {
  const [connection] = useState(connectModules)
  const { client, transport } = connection
  // After a failure React draws anew what wasn't on the page yet. Were this among it, the first connection would keep the
  // lead over stored writes, and nobody would send them.
  const [isOnPage, arrive] = useReducer(() => true, false)
  useLayoutEffect(arrive, [arrive])
  useEffect(() => () => transport.reset(), [transport])
  useEffect(() => onClockJump(doubtConnections), [])

  const isVisible = useDocumentVisible()
  useEffect(() => {
    if (isVisible) tryAgain() // somebody looks now
  }, [isVisible])

  return (
    <ModulesConnectionContext value={connection}>
      <RecordsProvider
        client={client}
        transport={transport}
        persistence={persistence}
        offline
        onUnsent={showUnsent}
        viewerId={currentProfileId()}
        retryRefused={{ tries: 4, delayMs: 500 }}
      >
        <LeftWrites />
        {isOnPage && children}
      </RecordsProvider>
    </ModulesConnectionContext>
  )
}

export function useModulesConnection(): ModulesConnection {
  const connection = use(ModulesConnectionContext)
  if (!connection) throw new Error('useModulesConnection must be called inside <ModulesLive>')
  return connection
}

const connectModules = () =>
  createBackendClient({
    baseUrl: backendUrl(''),
    persistence,
    onUnauthorized: notifyUnauthorized,
    onStatusChange: connected => setStreamDown(!connected),
  })
