/** How often a room hears that somebody is still there. */
export const PRESENCE_HEARTBEAT_MS = 30_000
/** The first time comes after a random delay of up to this, so that not all windows speak at once. */
export const PRESENCE_START_JITTER_MS = 3000

/** A call that nobody answers ends. */
export const RING_TIMEOUT_MS = 30_000
/** How long a call between two waits for the other to come in. */
export const PAIR_CONNECT_WAIT_MS = 15_000
/** How long it waits for the other to come back. */
export const PAIR_LEFT_GRACE_MS = 5000

/** A person who is alone in a call for so long leaves it. */
export const ALONE_LEAVE_MS = 15 * 60_000
/** So long before that a notice offers to stay. */
export const ALONE_WARNING_MS = 60_000
