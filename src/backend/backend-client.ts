import { createModuleClient, type ModuleClient, type ModuleClientOptions } from '#frontend/live/module-client.ts'
import { durableStreamsTransport, type DurableStreamsOptions } from '#live/durable-streams-transport.ts'
import type { LiveTransport } from '#live/live-transport.ts'
import type { Fetch } from '#live/read-stream.ts'
import { streamScopeForTopic } from '#live/stream-scope.ts'
import { fromBackend, whileSignedIn } from '#src/lib/session-answer.ts'
import { fetchInSession } from '#src/lib/session-scope.ts'
import { createLiveRecordsStore } from '#src/store/create-live-records-store.ts'
import type { LiveRecordsStore } from '#src/store/live-records-store.ts'
import { inTimeClient } from './ask-in-time.ts'
import { recordInScope, viewInScope } from './revoked-scope.ts'

export type BackendClientOptions = Pick<ModuleClientOptions, 'baseUrl' | 'rpcBasePath' | 'token'> &
  Pick<DurableStreamsOptions, 'onStatusChange' | 'onScopeRevoked'> & {
    readonly fetch?: Fetch
    readonly location?: Pick<Location, 'origin'>
    readonly persistence?: LiveRecordsStore
    /** For a new store, when none is given. */
    readonly dbName?: string
    readonly idbFactory?: IDBFactory
    readonly streamsBasePath?: string
    /** Hears of every command or stream that was answered with 401. */
    readonly onUnauthorized?: () => void
  }

export type BackendClient = {
  readonly client: ModuleClient
  readonly persistence: LiveRecordsStore
  readonly transport: LiveTransport
}

/** Commands, live topics and the local store of a signed-in page. */
export function createBackendClient(options: BackendClientOptions): BackendClient {
  const { rpcBasePath, token, streamsBasePath = '', onStatusChange, onScopeRevoked, onUnauthorized } = options
  const { fetch: send = fetchInSession, location = globalThis.location, dbName = 'quorvex-app', idbFactory } = options
  const baseUrl = options.baseUrl.replace(/\/$/, '')
  const persistence = options.persistence ?? createLiveRecordsStore({ dbName, idbFactory })

  const request: Fetch = async (url, init) => {
    const answer = await send(url, init)
    if (answer.status === 401) onUnauthorized?.()
    return answer
  }
  const commands = (fetch: Fetch) => createModuleClient({ baseUrl, rpcBasePath, token, fetch })
  // A write that is refused with a web page stays refused: a firewall may mind its text, each time.
  const read: Fetch = async (url, init) => fromBackend(await request(url, init))
  const requestWithCookies: Fetch = (url, init) => request(url, { ...init, credentials: 'include' })

  return {
    client: inTimeClient(commands(request), commands(read)),
    persistence,
    transport: durableStreamsTransport({
      baseUrl: baseUrl + streamsBasePath,
      scopeForTopic: streamScopeForTopic,
      fetch: whileSignedIn(isSameOrigin(baseUrl, location) ? requestWithCookies : request),
      offsets: persistence,
      onStatusChange,
      onScopeRevoked(scope, reason) {
        const forgotten = forgetScope(persistence, scope).catch(error =>
          console.error('live: revoked data stayed in the store', error),
        )
        onScopeRevoked?.(scope, reason)
        return forgotten
      },
    }),
  }
}

function isSameOrigin(baseUrl: string, location: Pick<Location, 'origin'> | undefined): boolean {
  if (!baseUrl) return true
  if (!location || !URL.canParse(baseUrl, location.origin)) return false
  return new URL(baseUrl, location.origin).origin === location.origin
}

const forgetScope = (store: LiveRecordsStore, scope: string) =>
  Promise.all([
    store.deleteOffset(scope),
    store.deleteWhere(record => recordInScope(record, scope)),
    store.deleteViewsWhere(view => viewInScope(view, scope)),
  ])
