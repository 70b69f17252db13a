import type { Stop } from '#src/lib/listeners.ts'
import { hear } from '../transport/emitter.ts'
import type { ParticipantList } from '../transport/participants.ts'

type RingState = { readonly ring: unknown; readonly peers: readonly unknown[] }

export type RingSteps = {
  readonly ring: () => Promise<unknown>
  /** Takes the ring back. */
  readonly cancel: () => Promise<unknown>
  readonly room: { readonly get: () => RingState | undefined; readonly subscribe: (listener: () => void) => Stop }
  readonly onDeclined?: () => void
}

export type RingHandle = {
  /** Ends the watch, and rings again if that has failed. Tells whether the ring was seen in the room. */
  readonly connected: () => boolean
  /** Takes the ring back, unless it is over. */
  readonly abort: () => void
  readonly over: boolean
}

/** Rings now, and watches until somebody declines. */
export function startRing({ ring, cancel, room, onDeclined }: RingSteps): RingHandle {
  let isLost = false
  const sent = ring().then(
    () => true,
    () => {
      isLost = true
      return false
    },
  )
  let isSeen = false
  let isOver = false
  let stop: Stop = () => {}
  const end = () => {
    isOver = true
    stop()
  }
  const look = () => {
    const state = room.get()
    if (isOver || !state) return
    if (state.ring) isSeen = true
    else if (isSeen && state.peers.length === 0) {
      end()
      onDeclined?.()
    }
  }
  if (onDeclined) {
    stop = room.subscribe(look)
    look()
  }
  return {
    connected() {
      end()
      if (isLost) void ring().catch(() => {}) // nobody has heard it, and now there is a connection
      return isSeen
    },
    abort() {
      if (isOver) return
      end()
      void sent.then(wasSent => wasSent && cancel()).catch(() => {}) // it runs out by itself
    },
    get over() {
      return isOver
    },
  }
}

/** The others hear the ring while one is still being connected. Without a connection it is taken back. */
export async function ringWhileJoining(
  steps: RingSteps,
  join: () => Promise<boolean>,
  onRing: (handle: RingHandle) => void,
): Promise<RingHandle | undefined> {
  const handle = startRing(steps)
  onRing(handle)
  if (await join()) return handle
  handle.abort()
  return undefined
}

/**
 * Calls `onEnd` when somebody comes in or the time is over, and then, if nobody has come, `onGiveUp`. Whoever is `selfId`
 * is nobody, on whatever computer they come.
 */
export function watchPeerArrival(
  joined: ParticipantList,
  ms: number,
  onEnd: () => void,
  onGiveUp: () => void,
  selfId?: string,
): Stop {
  const end = () => {
    clearTimeout(timer)
    stopListening()
  }
  const timer = setTimeout(() => {
    end()
    onEnd()
    onGiveUp()
  }, ms)
  const stopListening = hear(joined, 'participantJoined', ({ userId }) => {
    if (userId === selfId) return
    end()
    onEnd()
  })
  return end
}
