import { areaY, barY, type ChartMark, defineChart, dot, group, lineY, ruleX, ruleY, stack } from '@tanstack/charts'
import { scaleBand } from '@tanstack/charts/scales/band'
import { scaleLinear } from '@tanstack/charts/scales/linear'
import { scaleOrdinal } from '@tanstack/charts/scales/ordinal'
import { scalePoint } from '@tanstack/charts/scales/point'
import { tooltip } from '@tanstack/charts/tooltip'
import { scaleUtc } from 'd3-scale'
import { seriesColors, toneColor } from './chart-colors.ts'
import { type ChartKind, type ChartPoint, type ChartSeries, type ChartTone, readChartPoints } from './chart-points.ts'
import { chartXFormatter, chartXKey, type ChartUnit, type ChartX, formatChartValue, toChartX } from './chart-values.ts'

export type ChartReferenceLine = {
  readonly axis: 'x' | 'y'
  readonly value: Date | number | string
  readonly tone?: ChartTone
  /** Lines are dashed unless this is false. */
  readonly dashed?: boolean
  /** Named lines stand in the legend. */
  readonly label?: string
}

export type ChartContent = {
  readonly kind: ChartKind
  readonly data: readonly Readonly<Record<string, unknown>>[]
  /** The field of the rows that holds their position. */
  readonly x: string
  readonly series: readonly ChartSeries[]
  readonly stacked?: boolean
  readonly unit: ChartUnit
  readonly referenceLines?: readonly ChartReferenceLine[]
  readonly yDomain?: readonly [number, number]
}

const MAX_TICK_LABELS = 7

type Drawing = {
  readonly isAnimated: boolean
  /** Of the labels, in pixels. */
  readonly fontSize: number
}

/** What the charts library draws, or a sentence about what is wrong. */
export function defineChartContent(content: ChartContent, drawing: Drawing): ReturnType<typeof define> {
  try {
    return define(content, drawing)
  } catch {
    return { error: 'This chart could not be drawn.' } // by the library, which takes no such scale
  }
}

function define(content: ChartContent, { isAnimated, fontSize }: Drawing) {
  const { kind, series, unit, referenceLines = [], yDomain } = content
  const read = readChartPoints(content)
  if ('error' in read) return read
  const positions = read.points.map(({ x }) => x)
  const formatX = chartXFormatter(positions)
  const axis = kind === 'bar' ? 'category' : axisOf(positions)
  const points = axis === 'category' ? read.points.map(point => ({ ...point, x: chartXKey(point.x) })) : read.points
  const labels = new Map(axis === 'category' ? positions.map(x => [chartXKey(x), formatX(x)]) : [])
  const titleOf = (x: ChartX) => labels.get(chartXKey(x)) ?? formatX(x)
  const formatValue = (value: number) => formatChartValue(value, unit)

  // Otherwise they are paler than the colour that they are given.
  const tickLabels = { fontSize, opacity: 1 }

  const definition = defineChart({
    marks: [...referenceRules(referenceLines, axis, new Set(labels.keys())), ...dataMarks(content, points, axis)],
    scales: {
      x: {
        ...xScale(axis, kind, [...labels.keys()]),
        axis: { line: false, ticks: xTicks(axis, labels, formatX), tickLabels },
      },
      y: {
        scale: yDomain ? scaleLinear().domain([...yDomain]) : scaleLinear,
        nice: !yDomain,
        grid: true,
        axis: { line: false, ticks: { size: 0, format: formatValue }, tickLabels },
      },
    },
    color: {
      scale: () =>
        scaleOrdinal<string, string>()
          .domain(series.map(({ label }) => label))
          .range(series.length > 0 ? [...seriesColors(series)] : ['currentColor']),
    },
    theme: { grid: 'var(--mw-chart-grid)', muted: 'currentColor', foreground: 'currentColor' },
    focus: kind === 'scatter' ? 'nearest' : 'group-x',
    maxFocusDistance: Infinity,
    svgAnimation: isAnimated,
    tooltip: {
      use: tooltip,
      sort: 'color-domain', // as in the legend
      content: focused => ({
        title: focused[0] && titleOf(focused[0].xValue),
        rows: oneOfEachSeries(focused).map(({ datum, color }) => ({
          label: datum.series,
          value: datum.value === null ? '' : formatValue(datum.value),
          color,
        })),
      }),
    },
  })
  return { definition }
}

/** The first point of each series. */
export function oneOfEachSeries<Focused extends { readonly datum: ChartPoint }>(focused: readonly Focused[]) {
  const seen = new Set<string>()
  return focused.filter(({ datum }) => seen.size < seen.add(datum.series).size)
}

type Axis = 'time' | 'number' | 'category'

function axisOf(positions: readonly ChartX[]): Axis {
  if (positions.length === 0) return 'category' // which has no ticks then
  if (positions.every(x => x instanceof Date)) return 'time'
  return positions.every(x => typeof x === 'number') ? 'number' : 'category'
}

function xScale(axis: Axis, kind: ChartKind, keys: readonly string[]) {
  if (axis === 'time') return { scale: scaleUtc }
  if (axis === 'number') return { scale: scaleLinear }
  // Without its domain, a rule that is drawn first would change the order.
  if (kind === 'bar') return { scale: scaleBand<string>().domain(keys).padding(0.3) }
  return { scale: scalePoint<string>().domain(keys).padding(0.5) }
}

function xTicks(axis: Axis, labels: ReadonlyMap<string, string>, formatX: (x: ChartX) => string) {
  if (axis !== 'category') return { size: 0, format: formatX }
  const step = Math.max(1, Math.ceil(labels.size / MAX_TICK_LABELS))
  const values = [...labels.keys()].filter((_, index) => index % step === 0)
  return { size: 0, values, format: (key: string) => labels.get(key) ?? key }
}

type AnyMark = ChartMark<ChartPoint, ChartX, number>

function dataMarks({ kind, series, stacked }: ChartContent, points: readonly ChartPoint[], axis: Axis): AnyMark[] {
  const channels = { x: 'x', y: 'value', z: 'series', color: 'series', key: keyOf } as const
  const dashed = new Set(series.filter(one => one.dashed).map(({ label }) => label))
  const solidPoints = points.filter(point => !dashed.has(point.series))
  const lines = () => [
    lineY(solidPoints, { ...channels, id: 'lines', strokeWidth: 2 }),
    ...(dashed.size > 0
      ? [
          lineY(
            points.filter(point => dashed.has(point.series)),
            { ...channels, id: 'dashed-lines', strokeWidth: 1.5, strokeOpacity: 0.65, strokeDasharray: '4 4' },
          ),
        ]
      : []),
  ]

  const marks = () => {
    if (kind === 'bar')
      return [barY(points, { ...channels, id: 'bars', radius: 2, layout: stacked === false ? group() : stack() })]
    if (kind === 'scatter') return [dot(points, { ...channels, id: 'dots', r: 4, fillOpacity: 0.85 })]
    if (kind === 'line' || axis === 'category') return lines()
    if (stacked) return [areaY(points, { ...channels, id: 'areas', fillOpacity: 0.56, layout: stack() })]
    // From the axis up: with `y` alone the areas would be stacked.
    const areas = areaY(solidPoints, { ...channels, y: undefined, y1: 0, y2: 'value', id: 'areas', fillOpacity: 0.14 })
    return dashed.size === series.length ? lines() : [areas, ...lines()]
  }
  return marks()
}

const keyOf = ({ x, series }: ChartPoint) => JSON.stringify([chartXKey(x), series])

/** Lines that don't fit their axis are left out. */
function referenceRules(lines: readonly ChartReferenceLine[], axis: Axis, keys: ReadonlySet<string>): AnyMark[] {
  const lookOf = ({ tone = 'neutral', dashed = true }: ChartReferenceLine, index: number) => ({
    id: `reference-${index}`,
    stroke: toneColor(tone),
    strokeOpacity: 0.72,
    strokeWidth: 1.25,
    strokeDasharray: dashed ? '4 3' : undefined,
  })
  const horizontal = lines.flatMap((line, index) =>
    line.axis === 'y' && typeof line.value === 'number' && Number.isFinite(line.value)
      ? [ruleY([line.value], lookOf(line, index))]
      : [],
  )
  const vertical = lines.flatMap((line, index) => {
    const position = line.axis === 'x' ? positionOf(line.value, axis, keys) : undefined
    return position === undefined ? [] : [ruleX([position], lookOf(line, index))]
  })
  return [...horizontal, ...vertical]
}

function positionOf(value: ChartReferenceLine['value'], axis: Axis, keys: ReadonlySet<string>): ChartX | undefined {
  const x = toChartX(value)
  if (x instanceof Date && Number.isNaN(x.getTime())) return undefined
  if (axis === 'category') return keys.has(chartXKey(x)) ? chartXKey(x) : undefined
  if (axis === 'time') return x instanceof Date ? x : undefined
  return typeof x === 'number' && Number.isFinite(x) ? x : undefined
}
