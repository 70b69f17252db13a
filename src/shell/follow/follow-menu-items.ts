import type { FollowingState } from '#src/agent/following/follow-stores.ts'
import { type FollowTarget, startFollowing, stopFollowing } from '#src/agent/following/following.ts'
import type { SwitcherAction } from '#src/places/finder/quick-switcher-dialog.tsx'

/** Whom the person can follow, for the command palette. */
export function followMenuItems(
  following: FollowingState | null | undefined,
  targets: readonly FollowTarget[],
): readonly SwitcherAction[] {
  const stop: SwitcherAction | null | undefined = following && {
    id: 'stop-following',
    label: `Stop following ${following.name}`,
    icon: 'eyeOff',
    keywords: ['follow', 'unfollow', 'stop', 'sync'],
    onRun: stopFollowing,
  }
  const start: SwitcherAction = {
    id: 'follow',
    label: 'Follow someone',
    icon: 'eye',
    keywords: ['follow', 'watch', 'sync', 'walkthrough', 'screen'],
    items: targets.map(target => ({
      id: `follow-${target.kind}-${target.id}`,
      label: target.name,
      icon: target.kind === 'bot' ? 'bot' : 'eye',
      onRun: () => startFollowing(target),
    })),
  }
  return [...(stop ? [stop] : []), ...(targets.length > 0 ? [start] : [])]
}
