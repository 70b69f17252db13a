import { isRecord } from '#core/json-schema.ts'
import { createListeners, safely } from '#src/lib/listeners.ts'
import { connectionStatus } from './connection-status.ts'
import { followStream, type StreamOptions } from './follow-stream.ts'
import { memoryOffsetStore, type LiveTransport, type OffsetStore } from './live-transport.ts'
import { START_OFFSET } from './read-stream.ts'
import { resolveStreamUrl } from './resolve-stream-url.ts'
import { MAX_RETRY_MS } from './retry.ts'
import { connectionFoundAt } from './try-again.ts'

/** How far apart the streams of a page come back. */
const BACK_TOGETHER_MS = 250

export type DurableStreamsOptions = StreamOptions & {
  /** A function is called anew for every connection. */
  readonly baseUrl: string | (() => string)
  /** The path of the stream that carries a topic. */
  readonly scopeForTopic: (topic: string) => string | undefined
  readonly offsets?: OffsetStore
  /** Follows the topics that have no stream. */
  readonly fallback?: LiveTransport
  readonly onStatusChange?: (connected: boolean) => void
  /** The stream goes on once the promise is kept that it may answer. */
  readonly onScopeRevoked?: (scope: string, reason: string) => unknown
}

type Subscriber = {
  readonly onItem: (item: unknown) => void
  readonly onRefused?: (error: Error) => void
}

/** One stream with everybody who listens to its topics. */
type Scope = {
  readonly path: string
  readonly topics: Map<string, Set<Subscriber>>
  readonly controller: AbortController
  /** Fulfils when the first attempt to connect is over. */
  readonly ready: Promise<void>
  /** A revoked stream goes on, but its position is no longer kept. */
  revoked: boolean
}

/** Follows topics over one connection for each stream, however many topics it carries and whoever listens. */
export function durableStreamsTransport(options: DurableStreamsOptions): LiveTransport {
  const { baseUrl, scopeForTopic, fallback } = options
  const offsets = lenient(options.offsets ?? memoryOffsetStore())
  const status = connectionStatus(connected => options.onStatusChange?.(connected))
  const scopes = new Map<string, Scope>()
  const reconnects = createListeners<[since: number]>()
  let resting: ReturnType<typeof setTimeout> | undefined
  /** What was asked for later needn't be read again. */
  let readSince = 0
  let toldSince = 0

  function open(path: string): Scope {
    let attempted = () => {}
    const ready = new Promise<void>(resolve => (attempted = resolve))
    const scope: Scope = { path, topics: new Map(), controller: new AbortController(), ready, revoked: false }
    scopes.set(path, scope)
    void follow(scope, attempted)
    return scope
  }

  async function follow(scope: Scope, attempted: () => void) {
    const { path, controller } = scope
    const { signal } = controller
    let awayAt: number | undefined

    /** Nothing is missed after it: the stream goes on where it was. */
    const backSince = (lostAt: number) => {
      const foundAt = connectionFoundAt()
      return foundAt > lostAt ? foundAt : Date.now()
    }

    const refusal = await followStream({
      ...options,
      url: () => resolveStreamUrl(baseUrl, path),
      offset: (await offsets.getOffset(path)) ?? START_OFFSET,
      signal,
      maxRetryMs: MAX_RETRY_MS,
      async onBatch({ items, offset, isNews }, from) {
        status.set(path, true)
        attempted()
        if (awayAt !== undefined) askToReadAgain(backSince(awayAt))
        awayAt = undefined
        for (const item of items) {
          if (signal.aborted) return
          if (!isRevocation(item)) {
            deliver(scope, item)
            continue
          }
          await revoke(item)
          // An old one comes again when its stream is read again, and the person may have been let in since.
          if (!isNews) askToReadAgain(Infinity)
        }
        if (offset !== from && !scope.revoked && !signal.aborted) await offsets.setOffset(path, offset)
      },
      async onReset(inARow) {
        await offsets.deleteOffset(path)
        if (signal.aborted) return
        askToReadAgain(Infinity)
        if (inARow > 1) status.set(path, false)
      },
      onAway() {
        awayAt ??= Date.now()
        status.set(path, false)
        attempted()
      },
    })

    const stopped = signal.aborted // a refusal aborts it too
    if (refusal) refuse(scope, refusalError(refusal.status, refusal.message))
    attempted()
    if (awayAt !== undefined && !stopped) askToReadAgain(backSince(awayAt))
  }

  /** All streams come back within a moment: those behind the first tell together, if they have anything new to tell. */
  function askToReadAgain(since: number) {
    readSince = Math.max(readSince, since)
    if (resting || readSince <= toldSince) return
    const asked = readSince
    readSince = 0
    if (asked < Infinity) toldSince = asked
    resting = setTimeout(() => {
      resting = undefined
      askToReadAgain(0)
    }, BACK_TOGETHER_MS)
    reconnects.tell(asked)
  }

  function refuse(scope: Scope, error: Error) {
    close(scope)
    for (const { onRefused } of everybody(scope)) safely(() => onRefused?.(error))
  }

  async function revoke({ scope: path, reason }: Revocation) {
    const scope = scopes.get(path)
    if (scope) scope.revoked = true
    await offsets.deleteOffset(path)
    let forgotten: unknown
    safely(() => (forgotten = options.onScopeRevoked?.(path, typeof reason === 'string' ? reason : 'Access revoked')))
    await forgotten // or what is read again would go, too
  }

  function close(scope: Scope) {
    // The path may belong to a newer scope by now.
    if (scopes.get(scope.path) !== scope) return
    scopes.delete(scope.path)
    scope.controller.abort()
    status.forget(scope.path)
  }

  return {
    async subscribe(topic, onItem, onRefused) {
      const path = scopeForTopic(topic)
      if (path === undefined) return fallback ? fallback.subscribe(topic, onItem, onRefused) : () => {}

      const scope = scopes.get(path) ?? open(path)
      const subscriber = { onItem, onRefused }
      const subscribers = scope.topics.get(topic) ?? new Set()
      scope.topics.set(topic, subscribers.add(subscriber))
      await scope.ready
      return () => {
        subscribers.delete(subscriber)
        if (subscribers.size === 0 && scope.topics.get(topic) === subscribers) scope.topics.delete(topic)
        if (scope.topics.size === 0) close(scope)
      }
    },
    onReconnect(listener) {
      const stop = reconnects.add(listener)
      const stopFallback = fallback?.onReconnect(listener)
      return () => {
        stop()
        stopFallback?.()
      }
    },
    reset() {
      clearTimeout(resting)
      resting = undefined
      for (const { controller } of scopes.values()) controller.abort()
      scopes.clear()
      status.reset()
    },
  }
}

/** Carries the codes with which commands are refused too. */
export const refusalError = (status: number, message: string) =>
  Object.assign(new Error(message), { code: status === 401 ? 'UNAUTHENTICATED' : 'FORBIDDEN', status })

type Revocation = { readonly scope: string; readonly reason?: unknown }

const isRevocation = (item: unknown): item is Revocation =>
  isRecord(item) && item.kind === 'scope_revoked' && typeof item.scope === 'string'

/** An item without a topic is for everybody on the stream. */
function deliver(scope: Scope, item: unknown) {
  if (!isRecord(item)) return
  const subscribers = typeof item.topic === 'string' ? scope.topics.get(item.topic) : everybody(scope)
  for (const { onItem } of Array.from(subscribers ?? [])) safely(() => onItem(item))
}

const everybody = (scope: Scope) => Array.from(scope.topics.values(), subscribers => [...subscribers]).flat()

/** A store that fails costs the position in a stream, not the stream. */
function lenient(store: OffsetStore): OffsetStore {
  const attempt = async <T>(work: Promise<T>) => {
    try {
      return await work
    } catch (error) {
      console.error('live: an offset was lost', error)
      return undefined
    }
  }
  return {
    getOffset: scope => attempt(store.getOffset(scope)),
    setOffset: (scope, offset) => attempt(store.setOffset(scope, offset)),
    deleteOffset: scope => attempt(store.deleteOffset(scope)),
  }
}
