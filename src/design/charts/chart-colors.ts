import type { ChartSeries, ChartTone } from './chart-points.ts'

// The chart's element gives these properties their colours.

const PALETTE_SIZE = 5

export const toneColor = (tone: ChartTone) => `var(--mw-chart-${tone})`

/** A series without a tone takes the next colour of the palette. */
export function seriesColors(series: readonly ChartSeries[]): readonly string[] {
  let next = 0
  return series.map(({ tone }) => (tone ? toneColor(tone) : `var(--ts-chart-${(next++ % PALETTE_SIZE) + 1})`))
}
