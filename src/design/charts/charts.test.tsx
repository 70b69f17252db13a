import '#design/sheets.css'
import { expect, test } from 'vitest'
import { page } from 'vitest/browser'
import { centerOf, mouse } from '#kit/behaviours/testing/pointer.ts'
import { render } from '#src/lib/testing/render.tsx'
import { checkExamples } from '../testing/check-examples.tsx'
import * as chartExamples from './chart.examples.tsx'
import { MwStackTraceChart } from './chart.tsx'
import { MwStackTraceSparkline } from './sparkline.tsx'
import * as stackTraceExamples from './stack-trace.examples.tsx'

test.each(Object.entries({ chartExamples, stackTraceExamples }))('everybody can use the %s', (_, examples) =>
  checkExamples(examples),
)

const data = [
  { region: 'Europe', calls: 1536, messages: 512 },
  { region: 'Asia', calls: 2048, messages: null },
]
const calls = { key: 'calls', label: 'Calls' }
const messages = { key: 'messages', label: 'Messages' }

test('the pointer shows the values of a position', async () => {
  render(<MwStackTraceChart label="Use" kind="bar" data={data} x="region" series={[calls, messages]} unit="bytes" />)
  const chart = page.getByRole('img', { name: 'Use' })
  expect(chart.element().querySelector('desc')?.textContent).toBe('Series: Calls, Messages.')
  const [x, y] = centerOf(chart.element())
  await mouse.move([x - 100, y])
  await mouse.move([x - 101, y])
  await expect.element(page.getByRole('status')).toHaveTextContent(/^Europe.*Calls1.5 KB.*Messages512 B/)
})

test('there is a legend where it says something', () => {
  const legendOf = (props: Partial<Parameters<typeof MwStackTraceChart>[0]>) => {
    const { host, unmount } = render(
      <MwStackTraceChart label="Use" data={data} x="region" series={[calls]} {...props} />,
    )
    const text = host.querySelector('ul')?.textContent
    unmount()
    return text
  }
  const ceiling = { axis: 'y', value: 3000, label: 'Ceiling' } as const
  expect(legendOf({})).toBeUndefined()
  expect(legendOf({ legend: true })).toBe('Calls')
  expect(legendOf({ referenceLines: [ceiling] })).toBe('CallsCeiling')
  expect(legendOf({ series: [calls, messages] })).toBe('CallsMessages')
  expect(legendOf({ series: [calls, messages], legend: false })).toBeUndefined()
})

test('a chart that cannot be drawn says so, until it can', async () => {
  const chart = (yDomain: unknown) => (
    <MwStackTraceChart label="Use" data={data} x="region" series={[calls]} yDomain={yDomain as [number, number]} />
  )
  const { rerender } = render(chart([NaN, NaN]))
  await expect.element(page.getByRole('alert')).toHaveTextContent(/^Chart unavailable/)
  rerender(chart([0, 3000]))
  await expect.element(page.getByRole('img', { name: 'Use' })).toBeVisible()
})

test.each([
  { values: [0, 5, 10], points: '0,22 50,12 100,2' },
  { values: [4, 4], points: '0,22 100,22' },
  { values: [4], points: '0,22' },
  { values: [], points: '' },
])('a line through $values', ({ values, points }) => {
  const { host } = render(<MwStackTraceSparkline values={values} label="Growth" />)
  expect(host.querySelector('polyline')?.getAttribute('points')).toBe(points)
})
