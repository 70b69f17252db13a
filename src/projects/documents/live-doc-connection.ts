import { applyAwarenessUpdate, Awareness, encodeAwarenessUpdate, removeAwarenessStates } from 'y-protocols/awareness'
import {
  messageYjsSyncStep1,
  messageYjsSyncStep2,
  readSyncMessage,
  writeSyncStep1,
  writeUpdate,
} from 'y-protocols/sync'
import { Doc } from 'yjs'
import { findConnection, waitForConnection } from '#live/try-again.ts'
import { sessionSignal } from '#src/lib/session-scope.ts'
import { valueStore } from '#src/lib/value-store.ts'
import { bytesOf, decoderOf, DocUser, frameText, readFrame, written } from './live-doc-frames.ts'
import { LOCAL_COPY, liveDocLocalCopy, type LocalCopyStore } from './live-doc-local-copy.ts'

const SWEEP_MS = 2_000
/** An agent leaves without a word. */
const AGENT_STAYS_MS = 15_000
const MAX_RETRY_MS = 30_000
/** The service's word for who may not read the document. */
const FORBIDDEN = 4003

export type Collaborator = Pick<DocUser, 'name' | 'kind' | 'color'> & {
  readonly clientId: number
  readonly isSelf: boolean
}

export type LiveDocSnapshot = {
  readonly status: 'connecting' | 'synced' | 'offline'
  readonly canWrite: boolean
  /** The person may not read it any more, so nobody asks again. */
  readonly refused: boolean
  /** The service's copy held something when this connection began. */
  readonly seeded: boolean
  /** All that the service's copy held has come over the socket that is open. */
  readonly caughtUp: boolean
  /** The service has asked over this socket for what it lacks, and got it. */
  readonly delivered: boolean
  readonly collaborators: readonly Collaborator[]
  readonly self: DocUser
}

type LiveDocOptions = {
  readonly url: string
  /** Names the local copy. */
  readonly docKey: string
  readonly persistence?: LocalCopyStore
  readonly initialUser: Omit<DocUser, 'kind'>
  readonly initialCanWrite: boolean
  /** Gets what takes in each news of the text, to be called in this order. */
  readonly takeIn?: (take: () => void) => void
}

export type LiveDocConnection = ReturnType<typeof openLiveDocConnection>

/** Keeps a document, and who is in it, in step with the service for as long as it is open. */
export function openLiveDocConnection(options: LiveDocOptions) {
  const { url, docKey, persistence, initialUser, initialCanWrite, takeIn = take => take() } = options
  const doc = new Doc()
  const awareness = new Awareness(doc)
  const self: DocUser = { ...initialUser, kind: 'person' }
  const snapshot = valueStore<LiveDocSnapshot>({
    status: 'connecting',
    canWrite: initialCanWrite,
    refused: false,
    seeded: false,
    caughtUp: false,
    delivered: false,
    collaborators: [],
    self,
  })
  const change = (part: Partial<LiveDocSnapshot>) => snapshot.set({ ...snapshot.get(), ...part })
  const refreshCollaborators = () => change({ collaborators: collaboratorsOf(awareness) })
  /** That of the updates that came from the service. */
  const remote = {}

  let socket: WebSocket | undefined
  const left = new AbortController()
  const leave = () => {
    left.abort()
    socket?.close()
    socket = undefined
  }
  sessionSignal().addEventListener('abort', leave, { signal: left.signal })
  let failures = 0

  function send(type: 'yjs.sync' | 'yjs.awareness', bytes: Uint8Array | undefined) {
    // What is dropped here comes with the first exchange of the next socket.
    if (bytes && socket?.readyState === WebSocket.OPEN) socket.send(frameText(type, bytes))
  }
  const tellOf = (clients: number[]) => send('yjs.awareness', encodeAwarenessUpdate(awareness, clients))

  const handleDocUpdate = (update: Uint8Array, origin: unknown) => {
    if (origin === LOCAL_COPY) return
    localCopy.scheduleSave()
    if (origin === remote || !snapshot.get().canWrite) return
    send(
      'yjs.sync',
      written(encoder => writeUpdate(encoder, update)),
    )
  }
  const handleAwarenessUpdate = (
    changed: Readonly<Record<'added' | 'updated' | 'removed', number[]>>,
    origin: unknown,
  ) => {
    refreshCollaborators()
    const clients = [...changed.added, ...changed.updated, ...changed.removed]
    if (origin !== remote && clients.length > 0) tellOf(clients)
  }
  const sweepExpiredAgents = () => {
    const expired = expiredAgents(awareness, Date.now())
    if (expired.length > 0) removeAwarenessStates(awareness, expired, remote)
  }

  function openSocket() {
    if (left.signal.aborted) return
    const askedAt = Date.now()
    const opened = new WebSocket(url)
    socket = opened
    let isMet = false
    let hasAll = false
    const take = (text: unknown) => {
      const frame = readFrame(text)
      if (!frame) return
      if (frame.type === 'doc.readonly') return change({ canWrite: false })
      if (frame.type === 'yjs.awareness') return applyAwarenessUpdate(awareness, bytesOf(frame.data), remote)
      if (frame.type === 'doc.meta') {
        const { user, canWrite, seeded } = frame
        isMet = true
        change({ canWrite, seeded, self: user, status: 'synced', caughtUp: hasAll })
        return awareness.setLocalStateField('user', user)
      }
      takeIn(() => opened === socket && takeText(bytesOf(frame.data)))
    }
    const takeText = (message: Uint8Array) => {
      let type: number | undefined
      send(
        'yjs.sync',
        written(reply => void (type = readSyncMessage(decoderOf(message), reply, doc, remote))),
      )
      hasAll ||= type === messageYjsSyncStep2
      const delivered = snapshot.get().delivered || type === messageYjsSyncStep1
      change({ status: 'synced', caughtUp: isMet && hasAll, delivered })
      localCopy.scheduleSave()
    }
    opened.addEventListener('open', () => {
      failures = 0
      findConnection()
      send(
        'yjs.sync',
        written(encoder => writeSyncStep1(encoder, doc)),
      )
      tellOf([doc.clientID])
    })
    opened.addEventListener('message', ({ data }) => opened === socket && take(data))
    opened.addEventListener('close', ({ code }) => {
      if (opened === socket) socket = undefined
      if (left.signal.aborted) return
      const refused = code === FORBIDDEN
      // It got all that was written before it ended the conversation.
      const delivered = refused && snapshot.get().delivered
      change({ status: 'offline', caughtUp: false, delivered, refused, ...(refused && { canWrite: false }) })
      if (!refused) void waitForConnection(retryDelay(failures++), askedAt, left.signal).then(openSocket)
    })
  }

  awareness.setLocalStateField('user', self)
  doc.on('update', handleDocUpdate)
  awareness.on('update', handleAwarenessUpdate)
  const sweepTimer = setInterval(sweepExpiredAgents, SWEEP_MS)
  refreshCollaborators()
  const localCopy = liveDocLocalCopy(doc, docKey, persistence)
  const hydrated = localCopy.hydrate()

  return {
    doc,
    awareness,
    getSnapshot: snapshot.get,
    subscribe: snapshot.subscribe,
    connect: () => void hydrated.then(openSocket),
    /** Resolves when the local copy is written. */
    destroy(): Promise<void> {
      const saved = localCopy.dispose()
      leave()
      clearInterval(sweepTimer)
      doc.off('update', handleDocUpdate)
      awareness.off('update', handleAwarenessUpdate)
      removeAwarenessStates(awareness, [doc.clientID], 'local')
      awareness.destroy()
      doc.destroy()
      return saved
    },
  }
}

/** Longer with each failure, and never in step with other windows that lost the same service. */
const retryDelay = (failures: number) => Math.min(MAX_RETRY_MS, 1_000 * 2 ** failures) * (0.5 + Math.random() / 2)

const userOf = (state: Readonly<Record<string, unknown>>) => DocUser.safeParse(state.user).data

function collaboratorsOf(awareness: Awareness): readonly Collaborator[] {
  const own = awareness.clientID
  return [...awareness.getStates()]
    .flatMap(([clientId, state]) => {
      const user = userOf(state)
      return user ? { clientId, name: user.name, kind: user.kind, color: user.color, isSelf: clientId === own } : []
    })
    .sort((a, b) => Number(b.isSelf) - Number(a.isSelf) || a.clientId - b.clientId)
}

function expiredAgents(awareness: Awareness, now: number): number[] {
  return [...awareness.getStates()].flatMap(([client, state]) => {
    const user = userOf(state)
    const heardAt = awareness.meta.get(client)?.lastUpdated ?? now
    return user && user.kind !== 'person' && now - heardAt > AGENT_STAYS_MS ? client : []
  })
}
