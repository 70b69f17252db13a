import * as stylex from '@stylexjs/stylex'
import { Suspense } from 'react'
import { isRecord } from '#core/json-schema.ts'
import { MwStackTraceSparkline } from '#design/charts/sparkline.tsx'
import {
  MwProgressIndicator,
  MwProgressLabel,
  MwProgressTrack,
  MwProgressValue,
  Progress,
} from '#design/indicators/progress.tsx'
import { MwRow, MwStack } from '#design/layout/stacks.tsx'
import { lateScreen } from '#design/states/late-screen.tsx'
import { Meta, Text } from '#design/type/text.tsx'
import { oneOf, textOf } from '../bindings.ts'
import { formatStatNumber } from '../format-stat-number.ts'
import { PartSkeleton } from '../part-skeleton.tsx'
import type { PartRenderer, SurfaceContext } from '../surface-context.ts'
import { CHANGE_TONES, toneClass, TONES } from './tones.ts'

// Its library is large, and few surfaces have a chart.
const Chart = lateScreen(async () => (await import('#design/charts/chart.tsx')).MwStackTraceChart)

const KINDS = ['line', 'area', 'bar', 'scatter'] as const
const UNITS = ['count', 'percent', 'ms', 'seconds', 'hours', 'bytes', 'usd'] as const

export const chartParts = ({ resolve, rows, string }: SurfaceContext) =>
  ({
    Progress: ({ label, value }, base) => {
      const reached = resolve(value, base)
      return (
        <Progress value={typeof reached === 'number' ? reached : null}>
          <MwProgressLabel>{string(label, base)}</MwProgressLabel>
          <MwProgressValue />
          <MwProgressTrack>
            <MwProgressIndicator />
          </MwProgressTrack>
        </Progress>
      )
    },
    Sparkline: ({ label, values, variant, tone, min, max }, base) => (
      <MwStackTraceSparkline
        label={string(label, base) ?? ''}
        values={numbersIn(rows(values, base))}
        variant={variant === 'bar' ? 'bars' : 'line'}
        tone={oneOf(tone, TONES, 'neutral')}
        min={numberOr(min, undefined)}
        max={numberOr(max, undefined)}
      />
    ),
    Chart: (component, base) => {
      const { label, kind, data, x, series, stacked, unit, size, referenceLines, yDomain } = component
      const name = string(label, base) ?? ''
      return (
        <MwStack gap="pair">
          <Text as="p" variant="label">
            {name}
          </Text>
          <Suspense fallback={<PartSkeleton part="Chart" columns={[]} />}>
            <Chart
              label={name}
              kind={oneOf(kind, KINDS)}
              data={rows(data, base) as readonly Readonly<Record<string, unknown>>[]}
              x={textOf(x) ?? ''}
              series={rows(series, base) as readonly { readonly key: string; readonly label: string }[]}
              stacked={typeof stacked === 'boolean' ? stacked : undefined}
              unit={oneOf(unit, UNITS)}
              size={size === 'small' ? 'small' : 'medium'}
              referenceLines={Array.isArray(referenceLines) ? referenceLines.flatMap(readReferenceLine) : undefined}
              yDomain={isRange(yDomain) ? yDomain : undefined}
            />
          </Suspense>
        </MwStack>
      )
    },
    Stat: ({ label, value, change, tone, trend }, base) => {
      const name = string(label, base)
      const figure = resolve(value, base)
      const recent = numbersIn(rows(trend, base))
      return (
        <div {...stylex.props(styles.stat)}>
          <Meta as="p">{name}</Meta>
          <MwRow>
            <Text variant="pageTitle" {...stylex.props(styles.figures)}>
              {typeof figure === 'number' ? formatStatNumber(figure) : textOf(figure)}
            </Text>
            {recent.length > 1 && (
              <MwStackTraceSparkline
                label={`${name}, recent trend`}
                values={recent}
                tone={oneOf(tone, ['destructive', 'success'], 'neutral')}
              />
            )}
          </MwRow>
          {change !== undefined && (
            <Text as="p" variant="metadata" className={toneClass(oneOf(tone, CHANGE_TONES, 'neutral'))}>
              {string(change, base)}
            </Text>
          )}
        </div>
      )
    },
  }) satisfies Record<string, PartRenderer>

const numbersIn = (values: readonly unknown[]) => values.filter(value => typeof value === 'number')
const numberOr = <Other,>(value: unknown, other: Other) => (typeof value === 'number' ? value : other)

const isRange = (value: unknown): value is readonly [number, number] =>
  Array.isArray(value) && value.length === 2 && numbersIn(value).length === 2

function readReferenceLine(line: unknown) {
  if (!isRecord(line)) return []
  const { axis, value, label, tone, dashed } = line
  const known = oneOf(axis, ['x', 'y'])
  if (!known || (typeof value !== 'string' && typeof value !== 'number')) return []
  return [{ axis: known, value, label: textOf(label), tone: oneOf(tone, TONES), dashed: dashed !== false }]
}

const styles = stylex.create({
  figures: { fontVariantNumeric: 'tabular-nums' },
  // In a row, the labels stand in one line also where some have no change below.
  stat: { alignSelf: 'start' },
})
