import type { FollowMode } from '../walks/follow-mode.ts'
import { followClicks, followCursorFeed, followers, followingState } from './follow-stores.ts'
import { resyncFollowing, stopFollowing } from './following.ts'
import { kickFollower, leadAsBot, stopLeadingAsBot } from './leading.ts'

/** Following others, and being followed, on this page. */
export const pageFollowMode: FollowMode = {
  followingState,
  followers,
  followClicks,
  followCursorFeed,
  stopFollowing,
  resyncFollowing,
  kickFollower,
  leadAsBot,
  stopLeadingAsBot,
}
