import * as stylex from '@stylexjs/stylex'
import { useState } from 'react'
import { MwButtonSpinner } from '#design/button/button-spinner.tsx'
import { SmallButton } from '#design/button/button.tsx'
import { LabelledField } from '#design/fields/field.tsx'
import { Input } from '#design/fields/input.tsx'
import { MwRow, MwStack } from '#design/layout/stacks.tsx'
import { Meta, Text } from '#design/type/text.tsx'

export type AuditExportProps = {
  /** Gets the first and the last day, such as "2026-11-27". */
  readonly onExport: (from: string, to: string) => void
  readonly exporting: boolean
}

const DAY_MS = 24 * 3_600_000
const DEFAULT_DAYS = 30

const dayOf = (time: number) => new Date(time).toISOString().slice(0, 10)

export function AuditExportForm({ onExport, exporting }: AuditExportProps) {
  const [[from, to], setDays] = useState(() => {
    const now = Date.now()
    return [dayOf(now - DEFAULT_DAYS * DAY_MS), dayOf(now)] as const
  })
  const isRange = from !== '' && to !== '' && from <= to
  return (
    <MwStack gap={3} data-setting="server-audit-export" data-follow-ignore="">
      <MwStack gap={1}>
        <Text>Export</Text>
        <Meta>A CSV file of the rows shown, for these days (UTC). The export goes in the log.</Meta>
      </MwStack>
      <MwRow gap={3} align="end">
        <LabelledField label="From" className={day}>
          <Input type="date" value={from} max={to} onValueChange={day => setDays([day, to])} />
        </LabelledField>
        <LabelledField label="To" className={day}>
          <Input type="date" value={to} min={from} onValueChange={day => setDays([from, day])} />
        </LabelledField>
        <SmallButton disabled={exporting || !isRange} aria-busy={exporting} onClick={() => onExport(from, to)}>
          <MwButtonSpinner />
          Download CSV
        </SmallButton>
      </MwRow>
    </MwStack>
  )
}

/** The browser leaves more room for the field of which the other one limits the end. */
const styles = stylex.create({ day: { flexBasis: 0, flexGrow: 1, maxWidth: '10rem' } })
const { className: day } = stylex.props(styles.day)
