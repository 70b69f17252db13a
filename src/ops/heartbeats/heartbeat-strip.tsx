import * as stylex from '@stylexjs/stylex'
import { createContext, type ReactNode, useContext, useState } from 'react'
import type { OpsTelemetry } from '#modules/ops/telemetry.ts'
import { focusStyles } from '#design/styles/focus-styles.ts'
import { colorTokens, cornerTokens, spaceTokens } from '#design/tokens/tokens.stylex.ts'
import { Meta, Text } from '#design/type/text.tsx'
import { typography } from '#design/type/typography.ts'

type Cell = OpsTelemetry['heartbeats'][number]['cells'][number]

/** Tells the strip which interval somebody looks at. */
const DetailContext = createContext<(detail: string | undefined) => void>(() => {})

type HeartbeatStripProps = { readonly defaultReadout: string; readonly children: ReactNode }

/** How the service was in each interval. A line above the rows tells more about the one that is pointed at. */
export function HeartbeatStrip({ defaultReadout, children }: HeartbeatStripProps) {
  const [detail, setDetail] = useState<string>()
  return (
    <DetailContext value={setDetail}>
      <div {...stylex.props(styles.strip)}>
        <Meta as="p" aria-live="polite">
          {detail ?? defaultReadout}
        </Meta>
        <ul {...stylex.props(styles.rows)}>{children}</ul>
      </div>
    </DetailContext>
  )
}

type HeartbeatRowProps = {
  readonly label: string
  readonly cells: readonly Cell[]
  readonly summary?: string
  readonly onSelectCell?: (cell: Cell) => void
}

export function HeartbeatRow({ label, cells, summary, onSelectCell }: HeartbeatRowProps) {
  const setDetail = useContext(DetailContext)
  const leave = () => setDetail(undefined)
  return (
    <li {...stylex.props(styles.row)}>
      <Text variant="label">{label}</Text>
      <div role="group" aria-label={label} {...stylex.props(styles.cells)}>
        {cells.map(cell => {
          const name = [label, cell.label, cell.detail].filter(Boolean).join(' · ')
          const enter = () => setDetail(name)
          return (
            <button
              key={cell.id}
              type="button"
              aria-label={name}
              data-status={cell.status}
              onPointerEnter={enter}
              onPointerLeave={leave}
              onFocus={enter}
              onBlur={leave}
              onClick={onSelectCell && (() => onSelectCell(cell))}
              {...stylex.props(focusStyles.ring, styles.cell, statuses[cell.status])}
            />
          )
        })}
      </div>
      <span {...stylex.props(typography.metadata, styles.summary)}>{summary}</span>
    </li>
  )
}

/** The times below the rows. */
export const HeartbeatAxis = ({ labels }: { readonly labels: readonly string[] }) => (
  <li aria-hidden="true" {...stylex.props(styles.row)}>
    <span />
    <span {...stylex.props(typography.caption, styles.axis)}>
      {labels.map(label => (
        <span key={label}>{label}</span>
      ))}
    </span>
    <span />
  </li>
)

const styles = stylex.create({
  strip: { display: 'grid', gap: spaceTokens.size2 },
  rows: {
    columnGap: spaceTokens.size3,
    display: 'grid',
    gridTemplateColumns: 'fit-content(30%) minmax(0, 1fr) max-content',
    listStyle: 'none',
    margin: 0,
    padding: 0,
    rowGap: spaceTokens.size2,
  },
  row: { alignItems: 'center', display: 'grid', gridColumn: '1 / -1', gridTemplateColumns: 'subgrid' },
  cells: { display: 'flex', gap: spaceTokens.size0_5, minWidth: 0 },
  cell: {
    borderRadius: cornerTokens.cornerSmall,
    borderStyle: 'none',
    flexBasis: 0,
    flexGrow: 1,
    forcedColorAdjust: 'none',
    height: '1.5rem',
    minWidth: 0,
    opacity: { default: 1, ':hover': 0.7 },
    padding: 0,
  },
  summary: { color: colorTokens.textMuted, fontVariantNumeric: 'tabular-nums', textAlign: 'end' },
  axis: { color: colorTokens.textMuted, display: 'flex', justifyContent: 'space-between' },
})

const statuses = stylex.create({
  operational: { backgroundColor: colorTokens.backgroundSuccess },
  degraded: { backgroundColor: colorTokens.backgroundWarning },
  down: { backgroundColor: colorTokens.backgroundDestructive },
  empty: { backgroundColor: colorTokens.backgroundTrack },
})
