import { isRecord } from '#core/json-schema.ts'
import { streamScopeForTopic } from '#live/stream-scope.ts'
import { json, Refusal, signInFirst, type Endpoint } from './endpoint.ts'
import type { Store } from './store.ts'

/** How long a request for news waits before it is answered with none. */
const POLL_MS = 25_000

const CLOSED = 'closedStreams'

/** Says that nothing more comes over a stream, such as that of a finished session; or that something may come again. */
export function closeStream(store: Store, path: string, isClosed = true) {
  const closed = store.table<true>(CLOSED)
  if (isClosed) closed.put(path, true)
  else closed.remove(path)
}

type Rules = {
  readonly personOf: (token: string | undefined) => string | undefined
  /** Whether a person may follow `/streams/<kind>/<id>`. */
  readonly mayFollow: (userId: string, kind: string, id: string) => boolean
  /** What a person gets to read of an item, if they may read it. */
  readonly shown: (userId: string, item: unknown) => unknown
  /** A window of this person waits for news. */
  readonly onWait: (userId: string) => void
}

/** `GET /streams/<kind>/<id>?offset=…[&live=long-poll]`: what came after the offset, and the next offset. */
export function followStreams(store: Store, { personOf, mayFollow, shown, onWait }: Rules): Endpoint {
  return async ({ url, token, signal }) => {
    const [, , kind = '', id = ''] = url.pathname.split('/').map(decodeURIComponent)
    const path = `/streams/${kind}/${encodeURIComponent(id)}`
    const checkAccess = () => {
      const userId = personOf(token)
      if (!userId) throw signInFirst()
      if (!mayFollow(userId, kind, id)) throw new Refusal(403, 'FORBIDDEN', 'Not allowed')
      return userId
    }

    let userId = checkAccess()
    const from = positionOf(url.searchParams.get('offset') ?? '-1', store, path)
    const isClosed = () => store.table<true>(CLOSED).get(path) === true
    if (url.searchParams.get('live') && from === endOf(store, path) && !isClosed()) {
      if (kind === 'user') onWait(userId)
      await news(store, path, signal)
      userId = checkAccess() // it may have been taken away meanwhile
    }
    const { first, items } = store.stream(path)
    const headers = {
      'stream-next-offset': offsetOf(store, path),
      'stream-up-to-date': 'true',
      ...(isClosed() && { 'stream-closed': 'true' }),
    }
    return json(
      items.slice(from - first).flatMap(item => {
        const part = shown(userId, item)
        return part === undefined ? [] : [part]
      }),
      { headers },
    )
  }
}

/** The offset behind a stream's last item, for somebody who knows all that came before. */
export function offsetOf(store: Store, path: string): string {
  const end = endOf(store, path)
  knownTo(store).set(path, end)
  return `${store.epoch}_${String(end).padStart(12, '0')}`
}

/** Up to where somebody knows each stream. */
const known = new WeakMap<Store, Map<string, number>>()
const knownTo = (store: Store) => {
  const positions = known.get(store) ?? new Map<string, number>()
  known.set(store, positions)
  return positions
}

type News = { readonly event?: unknown; readonly payload: Readonly<Record<string, unknown>> }

/** The newest that came over a topic about something, if nobody has it yet: whoever asks next gets it. */
export function findAwaited(store: Store, topic: string, isAbout: (payload: News['payload']) => boolean) {
  const path = streamScopeForTopic(topic) ?? ''
  const { first, items } = store.stream(path)
  const positions = knownTo(store)
  const from = positions.get(path) ?? endOf(store, path) // what came before this start may be known
  positions.set(path, from)
  for (let at = items.length - 1; at >= Math.max(0, from - first); at--) {
    const item = items[at]
    if (isRecord(item) && item.topic === topic && isRecord(item.payload) && isAbout(item.payload)) return item as News
  }
  return undefined
}

function endOf(store: Store, path: string): number {
  const { first, items } = store.stream(path)
  return first + items.length
}

function positionOf(offset: string, store: Store, path: string): number {
  const { first } = store.stream(path)
  if (offset === '-1') return first
  if (offset === 'now') return endOf(store, path)
  const [epoch, digits] = offset.split('_')
  const position = Number(digits)
  if (epoch === store.epoch && position >= first && position <= endOf(store, path)) return position
  throw new Refusal(410, 'UNKNOWN_OFFSET', 'Read this stream again from its beginning')
}

/** Ends when the stream grows, the client leaves or the time is up. */
function news(store: Store, path: string, signal: AbortSignal): Promise<void> {
  return new Promise(resolve => {
    const end = () => {
      clearTimeout(timer)
      for (const stop of stops) stop()
      signal.removeEventListener('abort', end)
      resolve()
    }
    const timer = setTimeout(end, POLL_MS)
    const stops = [path, CLOSED].map(name => store.onWrite(name, end))
    signal.addEventListener('abort', end)
  })
}
