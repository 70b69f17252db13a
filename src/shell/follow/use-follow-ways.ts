import { useMemo, useSyncExternalStore } from 'react'
import { followingState } from '#src/agent/following/follow-stores.ts'
import { startFollowing, stopFollowing } from '#src/agent/following/following.ts'
import type { FollowWays } from '../people/follow-ways.ts'

export function useFollowWays(): FollowWays {
  const target = useSyncExternalStore(followingState.subscribe, () => followingState.get()?.target)
  return useMemo(() => ({ target, start: startFollowing, stop: stopFollowing }), [target])
}
