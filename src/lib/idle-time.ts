/** Who has touched nothing for this long isn't there. */
export const IDLE_MS = 300_000
