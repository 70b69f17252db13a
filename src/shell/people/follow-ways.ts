import type { FollowTarget } from '#src/agent/following/following.ts'

/** How the person follows others. */
export type FollowWays = {
  /** Who is followed now, as `user:<id>` or `bot:<id>`. */
  readonly target?: string
  readonly start: (target: FollowTarget) => void
  readonly stop: () => void
}
