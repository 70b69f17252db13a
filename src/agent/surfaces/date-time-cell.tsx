import * as stylex from '@stylexjs/stylex'
import type { ReactNode } from 'react'
import { Time } from '#design/type/time.tsx'
import { dateFormat } from '#src/lib/time/date-format.ts'
import { formatDateTime } from '#src/lib/time/format-time.ts'

const exact = dateFormat({ dateStyle: 'long', timeStyle: 'long' })
const EXACT = /^\d{4}-\d{2}-\d{2}T\d{2}:\d{2}:\d{2}(\.\d+)?(Z|[+-]\d{2}:\d{2})$/

/** An exact time in the reader's own form; any other text as it is. */
export function formatDateTimeCell(text: string): ReactNode {
  const time = new Date(text)
  if (!EXACT.test(text) || Number.isNaN(time.getTime()) || !isRealDay(text.slice(0, 10))) return text
  return (
    <Time dateTime={text} full={`${exact().format(time)} (${text})`} {...stylex.props(styles.time)}>
      {formatDateTime(time)}
    </Time>
  )
}

/** The browser takes 30 February for a day in March. */
function isRealDay(day: string): boolean {
  const midnight = new Date(`${day}T00:00:00Z`)
  return !Number.isNaN(midnight.getTime()) && midnight.toISOString().startsWith(day)
}

const styles = stylex.create({ time: { color: 'inherit' } })
