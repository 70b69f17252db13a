import type { OpsTelemetry } from '#modules/ops/telemetry.ts'
import { counted } from '#src/lib/counted.ts'

type Hours = OpsTelemetry['signupHourly']

/** The hour of day in UTC, in two digits. */
export const hourOf = (time: string): string => time.slice(11, 13)

export function signupText(hours: Hours, limit: number): string {
  const peak = hours.reduce<Hours[number] | undefined>(
    (highest, hour) => (highest && highest.count >= hour.count ? highest : hour),
    undefined,
  )
  if (!peak?.count) return 'Quiet signup window over the last 24 hours.'
  const atLimit = hours.filter(({ count }) => count >= limit).length
  return `Peak ${peak.count}/hr at ${hourOf(peak.hour)}:00 UTC · ${counted(atLimit, 'hour')} at limit`
}
