/** After so long without input the user counts as away. */
export const IDLE_MS = 300_000
