import { createChartScene, renderChartSvg } from '@tanstack/charts'
import { expect, test } from 'vitest'
import { type ChartContent, defineChartContent } from './chart-definition.ts'
import type { ChartSeries } from './chart-points.ts'

const series: readonly ChartSeries[] = [{ key: 'a', label: 'A' }]
const twice = [
  { day: '2025-05-01', a: 1 },
  { day: '2025-05-01', a: 2 },
]
const define = (content: Partial<Record<keyof ChartContent, unknown>>) => {
  const all = { kind: 'line', data: [], x: 'day', series, unit: 'count', ...content } as ChartContent
  return defineChartContent(all, { isAnimated: false, fontSize: 12 })
}
/** The ids of the marks in a drawing of the chart, in their order. */
const drawnMarks = (content: Partial<Record<keyof ChartContent, unknown>>) => {
  const defined = define(content)
  if ('error' in defined) return defined.error
  const scene = createChartScene(defined.definition, { width: 300, height: 200 })
  const drawing = renderChartSvg(scene, { ariaLabel: 'Chart' })
  const ids = drawing.matchAll(/data-ts-key="(reference-\d|areas|bars|dashed-lines|dots|lines)\b/g)
  return [...new Set(Array.from(ids, ([, id]) => id))]
}

test.each([
  { name: 'rows that are none', content: { data: [1] }, error: 'a record for each data row' },
  { name: 'a series without a label', content: { series: [{ key: 'a' }] }, error: 'a field key and label' },
  { name: 'a day that is none', content: { data: [{ day: '2025-13-45', a: 1 }] }, error: 'an invalid date' },
  { name: 'two bars in one place', content: { data: twice, kind: 'bar' }, error: 'repeated positions' },
  { name: 'two areas in one place', content: { data: twice, kind: 'area' }, error: 'repeated positions' },
])('says what is wrong with $name', ({ content, error }) => {
  expect(define(content)).toEqual({ error: expect.stringContaining(error) })
})

const dashed = [...series, { key: 'b', label: 'B', dashed: true }]
const days = [{ day: '2025-05-01', a: 1, b: 2 }]
const names = [{ day: 'Europe', a: 1, b: 2 }]
test.each([
  { name: 'lines, twice in one place', content: { data: twice }, marks: ['lines'] },
  { name: 'dashed lines', content: { data: days, series: dashed }, marks: ['lines', 'dashed-lines'] },
  {
    name: 'areas below lines',
    content: { data: days, series: dashed, kind: 'area' },
    marks: ['areas', 'lines', 'dashed-lines'],
  },
  { name: 'stacked areas', content: { data: days, series: dashed, kind: 'area', stacked: true }, marks: ['areas'] },
  { name: 'areas of categories', content: { data: names, kind: 'area', stacked: true }, marks: ['lines'] },
  { name: 'bars', content: { data: days, kind: 'bar' }, marks: ['bars'] },
  {
    name: 'the reference lines that fit',
    content: {
      data: days,
      referenceLines: [
        { axis: 'x', value: '2025-05-01' },
        { axis: 'x', value: 3 },
        { axis: 'y', value: 5 },
        { axis: 'y', value: 'high' },
      ],
    },
    marks: ['reference-2', 'reference-0', 'lines'],
  },
])('draws $name', ({ content, marks }) => expect(drawnMarks(content)).toEqual(marks))
