import type { WebSocket } from 'ws'
import { isRecord } from '#core/json-schema.ts'
import { z } from '#core/zod.ts'
import { accounts, shownName } from '../people/accounts.ts'
import { isBlocked } from '../people/blocks.ts'
import { anchors, liveIn } from '../places/presence.ts'
import { seesScope } from '../places/scopes.ts'
import { admit, hear, tell, type Entrance } from '../server/sockets.ts'
import type { Store } from '../server/store.ts'

const at = { x: z.number(), y: z.number() }
const Said = z.discriminatedUnion('type', [
  z.object({ type: z.literal('presence.cursor'), ...at }),
  z.object({ type: z.literal('presence.bot'), name: z.string(), ...at }),
  z.object({ type: z.literal('presence.away') }),
])

/** What a window in a room shows last, and since when. */
type Guest = {
  readonly id: string
  readonly userId: string
  readonly cursors: Map<string, { readonly message: object; readonly at: number }>
}

/** Pages hide a pointer that has rested for so long. */
const REST_MS = 3000

/** `/presence/<room>`: people who look at the same place see each other's pointers, and where bots work. */
export function presenceRooms(store: Store) {
  const rooms = new Map<string, Map<WebSocket, Guest>>()

  return (socket: WebSocket, { room, userId }: Entrance) => {
    const account = accounts(store).get(userId ?? '')
    const may = () => account !== undefined && seesScope(store, account.id, scopeOf(store, room))
    if (!account || !admit(store, socket, [account.id], may)) return
    const guests = rooms.get(room) ?? new Map<WebSocket, Guest>()
    rooms.set(room, guests)
    const own: Guest = { id: crypto.randomUUID(), userId: account.id, cursors: new Map() }
    const tellOthers = (message: object) => {
      for (const [guest, other] of guests) {
        if (guest !== socket && !isBlocked(store, account.id, other.userId)) tell(guest, message)
      }
    }

    for (const other of guests.values()) {
      if (isBlocked(store, other.userId, account.id)) continue
      for (const { message, at } of other.cursors.values()) if (Date.now() - at < REST_MS) tell(socket, message)
    }
    guests.set(socket, own)
    const stopAnchors = followAnchors(store, room, message => tell(socket, message))

    const show = (id: string, cursor: object) => {
      const message = { type: 'presence.cursor', id, userId, ...cursor }
      own.cursors.set(id, { message, at: Date.now() })
      tellOthers(message)
    }
    const leave = () => {
      if (own.cursors.size === 0) return
      own.cursors.clear()
      tellOthers({ type: 'presence.away', id: own.id })
    }

    hear(socket, Said, said => {
      if (said.type === 'presence.away') return leave()
      const { x, y } = said
      if (said.type === 'presence.bot') return show(`${own.id}:bot`, { name: said.name, x, y, bot: true })
      show(own.id, { name: shownName(accounts(store).get(account.id) ?? account), x, y })
    })
    socket.on('close', () => {
      stopAnchors()
      leave()
      guests.delete(socket)
      if (guests.size === 0) rooms.delete(room)
    })
  }
}

/** The rooms of a server's own screens are named after the screen. */
function scopeOf(store: Store, room: string): string {
  const [kind, id = ''] = room.split(':')
  if (kind === 'project') return id
  return ['board', 'changes', 'health'].includes(kind ?? '') ? `server:${id}` : room
}

/** Bots point at messages and cards through the presence module. */
function followAnchors(store: Store, scopeId: string, show: (message: object) => void): () => void {
  const path = `/streams/entity/${encodeURIComponent(`presence:${scopeId}`)}`
  const shown = ({ id, name, target, expiresAt }: Record<string, unknown>) => {
    const ttl = Date.parse(String(expiresAt)) - Date.now()
    show({ type: 'presence.anchor', id, name, target, ttl })
  }
  for (const anchor of liveIn(anchors(store), scopeId, new Date().toISOString())) shown(anchor)

  const end = () => store.stream(path).first + store.stream(path).items.length
  let read = end()
  return store.onWrite(path, () => {
    const { first, items } = store.stream(path)
    const fresh = items.slice(read - first)
    read = end()
    for (const item of fresh) {
      if (!isRecord(item) || !isRecord(item.payload)) continue
      if (item.event === 'anchorChanged') shown(item.payload)
      if (item.event === 'anchorCleared') show({ type: 'presence.away', id: item.payload.id })
    }
  })
}
