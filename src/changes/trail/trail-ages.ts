export const HOUR_MS = 3_600_000
const MINUTE_MS = 60_000
const STALE_AFTER_MINUTES = 45

/** Such as "5m", "2h" or "3d". */
export function shortAge(at: number, now: number): string {
  const minutes = Math.max(1, Math.round((now - at) / MINUTE_MS))
  if (minutes < 60) return `${minutes}m`
  const hours = Math.round(minutes / 60)
  return hours < 24 ? `${hours}h` : `${Math.round(hours / 24)}d`
}

/** Whether the last look at main is too long ago. */
export function pulseStaleness(
  pulses: readonly { readonly at: number }[],
  now: number,
): { readonly stale: boolean; readonly ageMinutes?: number } {
  if (pulses.length === 0) return { stale: false }
  const newest = Math.max(...pulses.map(({ at }) => at))
  const ageMinutes = Math.max(0, Math.floor((now - newest) / MINUTE_MS))
  return { stale: ageMinutes > STALE_AFTER_MINUTES, ageMinutes }
}
