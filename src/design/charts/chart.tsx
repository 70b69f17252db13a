import * as stylex from '@stylexjs/stylex'
import type { ChartPoint as FocusedPoint } from '@tanstack/charts'
import { Chart } from '@tanstack/charts/react/tooltip'
import { type ComponentProps, useMemo, useState } from 'react'
import { useKept } from '#kit/core/react/use-kept.ts'
import { Callout, MwCalloutDescription, MwCalloutTitle } from '../notices/callout.tsx'
import { Shield } from '../states/shield.tsx'
import { joinClassNames } from '../styles/class-names.ts'
import { typography } from '../type/typography.ts'
import { type ChartContent, defineChartContent, oneOfEachSeries } from './chart-definition.ts'
import { ChartLegend } from './chart-legend.tsx'
import type { ChartPoint } from './chart-points.ts'
import { charts } from './chart-styles.ts'
import type { ChartX } from './chart-values.ts'

type ChartProps = Omit<ComponentProps<'div'>, 'children'> &
  Omit<ChartContent, 'kind' | 'unit'> &
  Partial<Pick<ChartContent, 'kind' | 'unit'>> & {
    /** What screen readers hear. */
    readonly label: string
    readonly size?: 'medium' | 'small'
    /** Without it, there is a legend where it says something. */
    readonly legend?: boolean
  }

/** Draws rows of data. It says what is wrong with those that can't be drawn. */
export function MwStackTraceChart(props: ChartProps) {
  const { kind = 'line', data, x, series, stacked, unit = 'count', referenceLines, yDomain, ...others } = props
  const { label, size = 'medium', legend, className, ...rest } = others
  const content = useKept<ChartContent>({ kind, data, x, series, stacked, unit, referenceLines, yDomain })
  const defined = useMemo(
    () => defineChartContent(content, { isAnimated: !isCalm(), fontSize: LABEL_REM * remOf(document) }),
    [content],
  )
  if ('error' in defined) return <Unavailable>{defined.error}</Unavailable>

  const isExplained = series.length > 1 || referenceLines?.some(line => line.label)
  return (
    <div {...rest} className={joinClassNames(root, className)}>
      {(legend ?? isExplained) && <ChartLegend series={series} referenceLines={referenceLines} />}
      <Shield
        revision={defined.definition}
        fallback={<Unavailable>This chart could not be drawn. Check its data and configuration.</Unavailable>}
      >
        <Drawing
          definition={defined.definition}
          label={label}
          description={series.length > 1 ? `Series: ${series.map(one => one.label).join(', ')}.` : undefined}
          height={heightOf(size)}
        />
      </Shield>
    </div>
  )
}

type Focused = FocusedPoint<ChartPoint, ChartX, number>
type DrawingProps = {
  readonly definition: Extract<ReturnType<typeof defineChartContent>, { definition: unknown }>['definition']
  readonly label: string
  readonly description: string | undefined
  readonly height: number
}

function Drawing({ definition, label, description, height }: DrawingProps) {
  const [nearest, setNearest] = useState<Focused | null>(null)
  return (
    <Chart
      definition={definition}
      ariaLabel={label}
      ariaDescription={description}
      height={height}
      className={chart}
      onFocusChange={setNearest}
      renderTooltipBody={({ points, content }) =>
        typeof content === 'string' ? (
          content
        ) : (
          <div {...stylex.props(charts.tooltip)}>
            {content.title}
            {oneOfEachSeries(points).map(({ key, datum }, index) => (
              <span key={key} {...stylex.props(charts.row, datum.series === nearest?.datum.series && charts.activeRow)}>
                <span {...stylex.props(charts.dot, charts.colored(content.rows[index]?.color ?? ''))} />
                <span {...stylex.props(charts.name)}>{datum.series}</span>
                {content.rows[index]?.value}
              </span>
            ))}
          </div>
        )
      }
    />
  )
}

const Unavailable = ({ children }: { readonly children: string }) => (
  <Callout variant="warning" role="alert">
    <MwCalloutTitle>Chart unavailable</MwCalloutTitle>
    <MwCalloutDescription>{children}</MwCalloutDescription>
  </Callout>
)

const isCalm = () => document.documentElement.classList.contains('reduce-motion')

// The library wants pixels.

/** That of captions. */
const LABEL_REM = 0.75
const remOf = ({ documentElement }: Document) => parseFloat(getComputedStyle(documentElement).fontSize)

function heightOf(size: 'medium' | 'small'): number {
  const token = `--mw-component-chart-size-height-${size === 'small' ? 'small' : 'default'}`
  return parseFloat(getComputedStyle(document.documentElement).getPropertyValue(token)) * remOf(document)
}

const { className: root } = stylex.props(charts.root)
const { className: chart } = stylex.props(typography.caption, charts.chart)
