import { createListeners, type Stop } from '#src/lib/listeners.ts'

/** Where a pointer is: from 0 to 1 across what the room covers. */
export type CursorSample = {
  readonly id: string
  readonly name: string
  readonly x: number
  readonly y: number
  /** On the page's monotonic clock, in milliseconds. */
  readonly at: number
  readonly bot: boolean
}

export type CursorEvent = CursorSample | { readonly id: string; readonly away: true }

export type CursorFeed = { readonly subscribe: (listener: (event: CursorEvent) => void) => Stop }

const botMoves = createListeners<[CursorSample]>()

/** Where the bot points that works on this screen. The screen tool tells it, while anybody listens. */
export const botCursorFeed = {
  subscribe: botMoves.add,
  tell: botMoves.tell,
  isHeard: () => botMoves.count() > 0,
}
