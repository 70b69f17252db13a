import { MwGrid } from '../layout/stacks.tsx'
import { MwStackTraceChart } from './chart.tsx'

const days = Array.from({ length: 14 }, (_, index) => ({
  day: new Date(Date.UTC(2025, 4, index + 1)),
  opened: 12 + ((index * 7) % 9),
  closed: 8 + ((index * 5) % 11),
  expected: 12,
}))
const regions = [
  { region: 'Europe', calls: 14_200, messages: 9400 },
  { region: 'Asia', calls: 8100, messages: 12_300 },
  { region: 'America', calls: 11_000, messages: 7700 },
]
const series = [
  { key: 'opened', label: 'Opened' },
  { key: 'closed', label: 'Closed' },
]
const byRegion = [
  { key: 'calls', label: 'Calls' },
  { key: 'messages', label: 'Messages' },
]

export const examples = {
  kinds: (
    <MwGrid gap={8}>
      <MwStackTraceChart label="Cards" data={days} x="day" series={series} size="small" />
      <MwStackTraceChart label="Cards" data={days} x="day" series={series} size="small" kind="area" />
      <MwStackTraceChart label="Cards" data={days} x="day" series={series} size="small" kind="area" stacked />
      <MwStackTraceChart label="Cards" data={days} x="day" series={series} size="small" kind="scatter" />
      <MwStackTraceChart label="Use" data={regions} x="region" series={byRegion} size="small" kind="bar" />
      <MwStackTraceChart
        label="Use"
        data={regions}
        x="region"
        series={byRegion}
        size="small"
        kind="bar"
        stacked={false}
      />
    </MwGrid>
  ),
  'lines to compare with': (
    <MwStackTraceChart
      label="Cards"
      data={days}
      x="day"
      series={[
        { key: 'closed', label: 'Closed', tone: 'accent' },
        { key: 'expected', label: 'Expected', dashed: true },
      ]}
      unit="percent"
      yDomain={[0, 30]}
      referenceLines={[
        { axis: 'y', value: 25, tone: 'destructive', label: 'Ceiling' },
        { axis: 'x', value: '2025-05-08', dashed: false },
      ]}
    />
  ),
  'no data': <MwStackTraceChart label="Cards" data={[]} x="day" series={series} size="small" />,
  'data that is wrong': (
    <MwStackTraceChart label="Cards" data={[{ day: '2025-13-45', opened: 1 }]} x="day" series={series} />
  ),
}
