import { isPlainObject } from '#kit/core/state/equality.ts'
import { type ChartX, chartXKey, toChartX } from './chart-values.ts'

export type ChartKind = 'line' | 'bar' | 'area' | 'scatter'
export type ChartTone = 'success' | 'warning' | 'destructive' | 'neutral' | 'accent'

export type ChartSeries = {
  /** The field of the rows that holds its values. */
  readonly key: string
  readonly label: string
  readonly tone?: ChartTone
  readonly dashed?: boolean
}

export type ChartPoint = { readonly x: ChartX; readonly series: string; readonly value: number | null }

type Data = {
  readonly data: unknown
  readonly series: unknown
  /** The field of the rows that holds their position. */
  readonly x: string
  readonly kind: ChartKind
}
export type Points = { readonly points: readonly ChartPoint[] } | { readonly error: string }

/** Reads a point for each row and series. What is wrong with the data comes as a sentence for people. */
export function readChartPoints({ data, series, x, kind }: Data): Points {
  if (!Array.isArray(data) || !data.every(isPlainObject))
    return { error: 'This chart needs a record for each data row. Check its data.' }
  if (!isSeriesList(series))
    return { error: 'This chart needs a field key and label for each series. Check its configuration.' }

  const points = data.flatMap(row => {
    const position = toChartX(row[x])
    return series.map(({ key, label }): ChartPoint => {
      const value = row[key]
      return { x: position, series: label, value: typeof value === 'number' && Number.isFinite(value) ? value : null }
    })
  })
  if (points.some(point => point.x instanceof Date && Number.isNaN(point.x.getTime())))
    return { error: 'This chart has an invalid date. Check its data.' }
  if ((kind === 'bar' || kind === 'area') && hasRepeatedPositions(points))
    return {
      error: 'This chart has repeated positions in a series. Group the data or choose separate series before stacking.',
    }
  return { points }
}

const isSeriesList = (series: unknown): series is readonly ChartSeries[] =>
  Array.isArray(series) &&
  series.every(one => isPlainObject(one) && typeof one.key === 'string' && typeof one.label === 'string')

function hasRepeatedPositions(points: readonly ChartPoint[]): boolean {
  const withValue = points.filter(({ value }) => value !== null)
  return new Set(withValue.map(({ x, series }) => JSON.stringify([chartXKey(x), series]))).size < withValue.length
}
