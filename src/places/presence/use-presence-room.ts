import { type RefCallback, type RefObject, useMemo } from 'react'
import { z } from '#core/zod.ts'
import { backendUrl } from '#src/backend/backend.ts'
import { openJsonSocket, socketAddress } from '#src/backend/json-socket.ts'
import { createListeners, type Stop } from '#src/lib/listeners.ts'
import { anchorPoint, followAnchors } from './anchors.ts'
import { type Area, fractionsOf, isInside, type Point, windowArea } from './area.ts'
import { botCursorFeed, type CursorEvent, type CursorFeed } from './cursor-feed.ts'
import { watchPointer } from './watch-pointer.ts'

type PresenceRoomOptions = {
  /** The room covers the whole window in place of the element. */
  readonly viewport?: boolean
  /** A part of the window that has a room of its own. */
  readonly exclude?: RefObject<HTMLElement | null>
}

/** Shows the pointer in a room and hears of the others there, for as long as the element is on the page. */
export function usePresenceRoom(
  roomKey: string | undefined,
  userId: string | undefined,
  { viewport = false, exclude }: PresenceRoomOptions = {},
): { readonly ref: RefCallback<HTMLElement>; readonly feed?: CursorFeed } {
  return useMemo(() => {
    if (!roomKey) return { ref: () => {} }
    const events = createListeners<[CursorEvent]>()
    const ref = (element: HTMLElement | null) =>
      element ? joinRoom({ element, roomKey, userId, viewport, exclude, hear: events.tell }) : undefined
    return { ref, feed: { subscribe: events.add } }
  }, [roomKey, userId, viewport, exclude])
}

/** The least time between two messages about a moving pointer. */
const SEND_MS = 50

const cursor = z.object({ id: z.string(), name: z.string(), x: z.number(), y: z.number() })
const Heard = z.discriminatedUnion('type', [
  cursor.extend({ type: z.literal('presence.cursor'), userId: z.string().optional(), bot: z.boolean().optional() }),
  z.object({
    type: z.literal('presence.anchor'),
    id: z.string(),
    name: z.string(),
    target: z.string(),
    ttl: z.number(),
  }),
  z.object({ type: z.literal('presence.away'), id: z.string() }),
])

type Room = Required<Pick<PresenceRoomOptions, 'viewport'>> &
  Pick<PresenceRoomOptions, 'exclude'> & {
    readonly element: HTMLElement
    readonly roomKey: string
    readonly userId: string | undefined
    readonly hear: (event: CursorEvent) => void
  }

function joinRoom({ element, roomKey, userId, viewport, exclude, hear }: Room): Stop {
  const area = (): Area => (viewport ? windowArea() : element.getBoundingClientRect())
  const isExcluded = (point: Point) => {
    const box = viewport ? exclude?.current?.getBoundingClientRect() : undefined
    return box !== undefined && isInside(box, point)
  }

  const hide = () => {
    isShown = false
  }
  const socket = openJsonSocket(socketAddress(backendUrl(`/presence/${encodeURIComponent(roomKey)}`)), {
    onOpen: hide,
    onLost: hide,
    onMessage(message) {
      const heard = Heard.safeParse(message).data
      if (heard?.type === 'presence.anchor') anchors.hold(heard)
      if (heard?.type === 'presence.cursor') {
        const { id, name, x, y, bot = false } = heard
        // Another of one's own windows.
        if (bot || heard.userId === undefined || heard.userId !== userId) {
          hear({ id, name, x, y, bot, at: performance.now() })
        }
      }
      if (heard?.type === 'presence.away') {
        anchors.drop(heard.id)
        hear({ id: heard.id, away: true })
        hear({ id: `${heard.id}:bot`, away: true })
      }
    },
  })
  const anchors = followAnchors(target => anchorPoint(target, element.getBoundingClientRect(), area()), hear)

  /** The others see this pointer. */
  let isShown = false
  let latest: Point | undefined
  let sentAt = -Infinity
  let timer: ReturnType<typeof setTimeout> | undefined

  const send = () => {
    clearTimeout(timer)
    timer = undefined
    if (!latest || !socket.isOpen()) return
    socket.send({ type: 'presence.cursor', ...latest })
    sentAt = performance.now()
    isShown = true
    latest = undefined
  }
  const leave = () => {
    clearTimeout(timer)
    timer = latest = undefined
    if (isShown) socket.send({ type: 'presence.away' })
    isShown = false
  }
  const move = (point: Point) => {
    if (isExcluded(point)) return leave()
    const next = fractionsOf(area(), point)
    if (!next) return
    latest = next
    const wait = sentAt + SEND_MS - performance.now()
    if (wait <= 0) send()
    else timer ??= setTimeout(send, wait)
  }

  const stopPointer = watchPointer(element, viewport, { move, leave })
  const stopBot = botCursorFeed.subscribe(({ name, x, y }) => {
    const point = { x: x * window.innerWidth, y: y * window.innerHeight }
    const shown = isExcluded(point) ? undefined : fractionsOf(area(), point)
    if (shown) socket.send({ type: 'presence.bot', name, ...shown })
  })
  return () => {
    clearTimeout(timer)
    stopPointer()
    stopBot()
    anchors.stop()
    socket.close()
  }
}
