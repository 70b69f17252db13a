import { useEffect } from 'react'
import { randomId } from '#core/random-id.ts'
import type { ModuleClient } from '#frontend/live/module-client.ts'
import { onTryAgain } from '#live/try-again.ts'
import { presence } from '#modules/presence/contract.ts'
import {
  backendUrl,
  callContract,
  createModuleClient,
  PRESENCE_HEARTBEAT_MS,
  PRESENCE_START_JITTER_MS,
} from '#src/backend/backend.ts'
import { useModulesConnection } from '#src/backend/modules/modules-live.tsx'
import { onGoodbye } from '#src/host/goodbyes.ts'
import { getHost } from '#src/host/host.ts'
import type { Stop } from '#src/lib/listeners.ts'
import { fetchInSession } from '#src/lib/session-scope.ts'
import { watchIdle } from './watch-idle.ts'

/** A page that is still open so long after it said goodbye has stayed. */
const STAYED_MS = 5_000

/** Says that the person is there, as long as the screen is shown. `scope` is `server:<id>` or `dm:<id>`. */
export function usePresenceHeartbeat(scope: string | undefined): void {
  const { client } = useModulesConnection()
  useEffect(() => (scope === undefined ? undefined : presenceLease(client, scope)()), [client, scope])
}

/** Makes the function that starts to say so. Each start is one of its own, so that two windows don't end each other's. */
export const presenceLease = (client: ModuleClient, scopeId: string) => (): Stop => {
  const session = randomId()
  const host = getHost()
  const idleness = watchIdle({ onChange: beat, quietMs: host && (() => host.idleMs()) })
  let timer = setTimeout(beatOn, Math.random() * PRESENCE_START_JITTER_MS)

  function beat() {
    callContract(client, presence, 'heartbeat', { scopeId, session, idle: idleness.idle() }).catch(ignore)
  }
  function beatOn() {
    timer = setTimeout(beatOn, PRESENCE_HEARTBEAT_MS)
    beat()
  }
  const leave = (by: ModuleClient) => callContract(by, presence, 'goOffline', { scopeId, session }).catch(ignore)
  const hide = () => void leave(lastingClient())
  const sayGoodbye = () => {
    clearTimeout(timer)
    timer = setTimeout(beatOn, STAYED_MS)
    return leave(client)
  }

  window.addEventListener('pagehide', hide)
  // After a long absence the user counts as gone.
  const stops = [onTryAgain(beat), onGoodbye(sayGoodbye)]
  return () => {
    for (const stop of stops) stop()
    clearTimeout(timer)
    idleness.stop()
    window.removeEventListener('pagehide', hide)
    void leave(client)
  }
}

/** Its requests outlive the page. */
const lastingClient = () =>
  createModuleClient({
    baseUrl: backendUrl(''),
    fetch: (url, request) => fetchInSession(url, { ...request, keepalive: true }),
  })

/** The next one tries again, and the backend notices who is gone. */
const ignore = () => {}
