const WEEK_HOURS = 168

/** What a person chooses for an invite link; null means no end and no limit. */
export type InviteOptions = {
  /** How long the link works. */
  readonly hours: number | null
  /** How many people it may bring in. */
  readonly maxUses: number | null
}

export const defaultInviteOptions: InviteOptions = { hours: WEEK_HOURS, maxUses: null }
