import * as decoding from 'lib0/decoding'
import * as encoding from 'lib0/encoding'
import type { WebSocket } from 'ws'
import { applyAwarenessUpdate, Awareness, encodeAwarenessUpdate, removeAwarenessStates } from 'y-protocols/awareness'
import { readSyncMessage, writeSyncStep1, writeUpdate } from 'y-protocols/sync'
import { applyUpdate, Doc, encodeStateAsUpdate } from 'yjs'
import { tell } from '../server/sockets.ts'

type Present = Readonly<Record<'added' | 'updated' | 'removed', number[]>>

type Kept = {
  readonly stored: Uint8Array | undefined
  readonly save: (state: Uint8Array) => void
  /** Nobody has it open any more, and all is kept. */
  readonly onClose: () => void
}

const SAVE_MS = 500
/** What couldn't be kept is tried again after so long: the disk may be full. */
export const AGAIN_MS = 10_000

export type SharedDocument = ReturnType<typeof openDocument>

/** A document that several windows have open: passes on what each writes, and keeps it. */
export function openDocument({ stored, save, onClose }: Kept) {
  const doc = new Doc()
  if (stored) applyUpdate(doc, stored)
  const awareness = new Awareness(doc)
  awareness.setLocalState(null)
  /** Each window with the clients that it told of. */
  const guests = new Map<WebSocket, Set<number>>()
  let timer: NodeJS.Timeout | undefined

  doc.on('update', (update: Uint8Array, origin: unknown) => {
    timer ??= setTimeout(flush, SAVE_MS)
    tellOthers(
      origin,
      syncFrame(encoder => writeUpdate(encoder, update)),
    )
  })
  awareness.on('update', ({ added, updated, removed }: Present, origin: unknown) => {
    for (const [guest, clients] of guests) if (guest === origin) for (const client of added) clients.add(client)
    tellOthers(origin, awarenessFrame([...added, ...updated, ...removed]))
  })

  const awarenessFrame = (clients: number[]) => frame('yjs.awareness', encodeAwarenessUpdate(awareness, clients))

  function tellOthers(origin: unknown, message: object) {
    for (const guest of guests.keys()) if (guest !== origin) tell(guest, message)
  }

  function flush() {
    clearTimeout(timer)
    timer = undefined
    try {
      save(encodeStateAsUpdate(doc))
    } catch (error) {
      console.error('A shared document couldn’t be kept yet:', error)
      timer = setTimeout(close, AGAIN_MS).unref()
    }
  }

  function close() {
    if (timer) flush()
    if (timer || guests.size > 0) return
    end()
    onClose()
  }

  function end() {
    clearTimeout(timer)
    timer = undefined
    awareness.destroy()
    doc.destroy()
  }

  return {
    doc,
    isSeeded: () => doc.getXmlFragment('default').length > 0,

    enter(guest: WebSocket) {
      guests.set(guest, new Set())
      tell(
        guest,
        syncFrame(encoder => writeSyncStep1(encoder, doc)),
      )
      const present = [...awareness.getStates().keys()]
      if (present.length > 0) tell(guest, awarenessFrame(present))
    },

    /** Takes in a sync message, and answers what it asks for. */
    sync(guest: WebSocket, message: Uint8Array) {
      const reply = encoding.createEncoder()
      readSyncMessage(decoding.createDecoder(message), reply, doc, guest)
      if (encoding.length(reply) > 0) tell(guest, frame('yjs.sync', encoding.toUint8Array(reply)))
    },

    meet: (guest: WebSocket, message: Uint8Array) => applyAwarenessUpdate(awareness, message, guest),

    leave(guest: WebSocket) {
      const clients = guests.get(guest) ?? []
      guests.delete(guest)
      removeAwarenessStates(awareness, [...clients], guest)
      if (guests.size === 0) close()
    },

    /** Closes it as soon as nobody has it open and all is kept. */
    close,

    /** Ends it at once, and keeps what it can. */
    stop() {
      if (timer) flush()
      end()
    },
  }
}

const frame = (type: string, bytes: Uint8Array) => ({ type, data: Buffer.from(bytes).toString('base64') })

function syncFrame(write: (encoder: encoding.Encoder) => void) {
  const encoder = encoding.createEncoder()
  write(encoder)
  return frame('yjs.sync', encoding.toUint8Array(encoder))
}
