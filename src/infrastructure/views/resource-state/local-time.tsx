import { Time } from '#design/type/time.tsx'
import { formatClockTime, formatDateTime } from '#src/lib/time/format-time.ts'

type LocalTimeProps = { readonly at: number; readonly withDate?: boolean }

/** A time of a report, as the reader's clock has it. */
export const LocalTime = ({ at, withDate = true }: LocalTimeProps) => (
  <Time dateTime={new Date(at).toISOString()}>{withDate ? formatDateTime(at) : formatClockTime(at)}</Time>
)
