import * as stylex from '@stylexjs/stylex'
import { typography } from '../type/typography.ts'
import { seriesColors, toneColor } from './chart-colors.ts'
import type { ChartReferenceLine } from './chart-definition.ts'
import type { ChartSeries } from './chart-points.ts'
import { charts } from './chart-styles.ts'

type LegendProps = {
  readonly series: readonly ChartSeries[]
  readonly referenceLines: readonly ChartReferenceLine[] | undefined
}

/** Screen readers hear the series from the chart itself. */
export function ChartLegend({ series, referenceLines = [] }: LegendProps) {
  const colors = seriesColors(series)
  const entries = [
    ...series.map(({ label, dashed = false }, index) => ({ label, dashed, color: colors[index] ?? '' })),
    ...referenceLines.flatMap(({ label, tone = 'neutral', dashed = true }) =>
      label ? [{ label, dashed, color: toneColor(tone) }] : [],
    ),
  ]
  return (
    <ul aria-hidden="true" className={legend}>
      {entries.map(({ label, dashed, color }, index) => (
        <li key={index} {...stylex.props(charts.entry)}>
          <span {...stylex.props(dashed ? charts.dash : charts.dot, charts.colored(color))} />
          {label}
        </li>
      ))}
    </ul>
  )
}

const { className: legend } = stylex.props(typography.caption, charts.legend)
