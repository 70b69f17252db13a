/** Whose view can be followed. */
export type FollowTarget = { readonly kind: 'user' | 'bot'; readonly id: string; readonly name: string }

/** How the person follows others. */
export type FollowWays = {
  /** Who is followed now, as `user:<id>` or `bot:<id>`. */
  readonly target?: string
  readonly start: (target: FollowTarget) => void
  readonly stop: () => void
}
