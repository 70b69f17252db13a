import type { CursorEvent, CursorSample } from '#src/places/presence/cursor-feed.ts'
import { createListeners } from '#src/lib/listeners.ts'
import { valueStore } from '#src/lib/value-store.ts'

/** Whose view this window follows. */
export type FollowingState = {
  /** "user:" or "bot:" and the id. */
  readonly target: string
  readonly kind: 'user' | 'bot'
  readonly id: string
  readonly name: string
  readonly status: 'connecting' | 'live' | 'waiting' | 'offline' | 'private'
  /** The person has looked elsewhere since. */
  readonly drifted: boolean
  readonly step?: string
}
export type Follower = { readonly id: string; readonly name: string }
/** Where a leader has pressed, as shares of the window. */
export type FollowClick = { readonly id: number; readonly x: number; readonly y: number; readonly bot: boolean }

const CLICK_MS = 550
const MAX_CLICKS = 5

/** Whom this window follows. */
export const followingState = valueStore<FollowingState | null>(null)
/** Who follows this person. */
export const followers = valueStore<readonly Follower[]>([])
/** Where the leader has just pressed. */
export const followClicks = valueStore<readonly FollowClick[]>([])

const cursorMoves = createListeners<[CursorEvent]>()
/** Where the leader points. */
export const followCursorFeed = { subscribe: cursorMoves.add }
export const tellFollowCursor = cursorMoves.tell

let clicks = 0

export function showFollowClick({ x, y, bot }: Pick<CursorSample, 'x' | 'y' | 'bot'>): void {
  const id = ++clicks
  followClicks.set([...followClicks.get(), { id, x, y, bot }].slice(-MAX_CLICKS))
  setTimeout(() => followClicks.set(followClicks.get().filter(click => click.id !== id)), CLICK_MS)
}
