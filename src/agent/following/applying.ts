const USUAL_GRACE_MS = 200
const USUAL_LATE_GRACE_MS = 250
const AFTER_LATE_WORK_MS = 120

let running = 0
let graceEnds = 0

const allow = (grace: number) => (graceEnds = Math.max(graceEnds, performance.now() + grace))

/**
 * True while the page takes over what a leader shows, and shortly afterwards, as pages answer late. What changes then is
 * neither told to the person's own followers nor taken for something that the person did.
 */
export const isApplyingFollow = (): boolean => running > 0 || performance.now() < graceEnds

export function applyFollow(change: () => void, grace = USUAL_GRACE_MS): void {
  allow(grace)
  running++
  try {
    change()
  } finally {
    running--
  }
}

export async function applyFollowLate(change: () => Promise<void>, grace = USUAL_LATE_GRACE_MS): Promise<void> {
  allow(grace)
  running++
  try {
    await change()
  } finally {
    running--
    allow(AFTER_LATE_WORK_MS)
  }
}
