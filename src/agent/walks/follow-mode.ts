import type { CursorFeed } from '#src/places/presence/cursor-feed.ts'
import { type ValueStore, valueStore } from '#src/lib/value-store.ts'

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

/** What follow mode offers to those who show it, and to bots that lead. */
export type FollowMode = {
  readonly followingState: ValueStore<FollowingState | null>
  readonly followers: ValueStore<readonly Follower[]>
  readonly followClicks: ValueStore<readonly FollowClick[]>
  readonly followCursorFeed: CursorFeed
  readonly stopFollowing: () => void
  readonly resyncFollowing: () => void
  /** Without an id, all of them. */
  readonly kickFollower: (id?: string) => void
  readonly leadAsBot: (botId: string, name: string, step?: string) => void
  readonly stopLeadingAsBot: (botId: string) => void
}

/** Where nobody can follow anybody. */
export const NO_FOLLOW_MODE: FollowMode = {
  followingState: valueStore<FollowingState | null>(null),
  followers: valueStore<readonly Follower[]>([]),
  followClicks: valueStore<readonly FollowClick[]>([]),
  followCursorFeed: { subscribe: () => () => {} },
  stopFollowing: () => {},
  resyncFollowing: () => {},
  kickFollower: () => {},
  leadAsBot: () => {},
  stopLeadingAsBot: () => {},
}
