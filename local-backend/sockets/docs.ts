import { runInNewContext } from 'node:vm'
import type { WebSocket } from 'ws'
import { messageYjsSyncStep1 } from 'y-protocols/sync'
import { z } from '#core/zod.ts'
import { readBytes, storedFile, writeBytes } from '../files/stored-files.ts'
import { accounts, shownName } from '../people/accounts.ts'
import { LIVE_TEXTS, liveTexts } from '../places/live-texts.ts'
import { mayInScope } from '../places/scopes.ts'
import type { MakeChange } from '../server/change.ts'
import { admit, hear, tell, type Entrance } from '../server/sockets.ts'
import type { Store } from '../server/store.ts'
import { AGAIN_MS, openDocument, type SharedDocument } from './shared-document.ts'

const Frame = z.object({ type: z.enum(['yjs.sync', 'yjs.awareness']), data: z.string() })

/** Everybody waits while a text is read. A hundred kilobytes of lists take some seconds. */
const MAX_READING_MS = 10_000

const COLORS = ['#0b6bcb', '#1f7a1f', '#9a5b13', '#c41c1c', '#7a3ff2', '#0f7b7b', '#b5420a', '#9333a8']

/** `/docs/doc:<project>:<output>`: a document of a project's library that several people write at once. */
export function liveDocuments(store: Store, change: MakeChange) {
  const open = new Map<string, SharedDocument>()

  function documentOf(room: string): SharedDocument {
    const known = open.get(room)
    if (known) return known
    const save = (state: Uint8Array) => change(context => writeBytes(context, room, state, 'application/octet-stream'))
    const opened = openDocument({ stored: readBytes(store, room), save, onClose: () => open.delete(room) })
    open.set(room, opened)
    return opened
  }

  function begin(socket: WebSocket, { room, userId = '' }: Entrance) {
    const [kind, projectId = ''] = room.split(':')
    const may = (right: 'read' | 'write') => mayInScope(store, userId, projectId, right)
    const account = accounts(store).get(userId)
    const isAdmitted = admit(store, socket, [userId], () => account !== undefined && kind === 'doc' && may('read'))
    if (!account || !isAdmitted) return

    const document = documentOf(room)
    const user = { id: userId, name: shownName(account), color: colorOf(userId), kind: 'person' }
    tell(socket, { type: 'doc.meta', user, canWrite: may('write'), seeded: document.isSeeded() })
    document.enter(socket)

    hear(socket, Frame, ({ type, data }) => {
      const message = Buffer.from(data, 'base64')
      if (type === 'yjs.awareness') return document.meet(socket, message)
      // A person who may only read still asks for what others write.
      if (message[0] !== messageYjsSyncStep1 && !may('write')) return tell(socket, { type: 'doc.readonly' })
      document.sync(socket, message)
    })
    socket.on('close', () => document.leave(socket))
  }

  /** Takes in what was written past the documents. One that nobody opened yet begins with its newest text anyway. */
  async function takeIn() {
    if (liveTexts(store).size === 0) return
    // The editor's rules are large, and few starts of the backend need them.
    const { contentOf, writeContent } = await import('#src/lib/markdown-document.ts')
    if (isStopped) return
    for (const [room, text] of liveTexts(store).entries()) {
      try {
        change(() => liveTexts(store).remove(room)) // first: taken in again later, it would undo what was written since
        if (!open.has(room) && !storedFile(store, room)) continue
        const read = () => contentOf(text)
        const content = runInNewContext('read()', { read }, { timeout: MAX_READING_MS })
        const document = documentOf(room)
        writeContent(document.doc, content)
        document.close()
      } catch (error) {
        console.error(`The document ${room} stays as it was:`, error) // its new text is nested without end, say
      }
    }
    if (liveTexts(store).size > 0) setTimeout(() => void takeIn(), AGAIN_MS).unref()
  }
  let isStopped = false
  const stopWatching = store.onWrite(LIVE_TEXTS, () => void takeIn())
  void takeIn() // an earlier start may have ended before it did

  return {
    begin,
    /** Keeps what was written last. */
    stop() {
      isStopped = true
      stopWatching()
      for (const document of open.values()) document.stop()
      open.clear()
    },
  }
}

const colorOf = (id: string) =>
  COLORS[Array.from(id).reduce((sum, letter) => sum + letter.charCodeAt(0), 0) % COLORS.length] ?? ''
