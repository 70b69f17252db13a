import '#design/sheets.css'
import { expect, test, vi } from 'vitest'
import { page, userEvent } from 'vitest/browser'
import { showOpenedItems } from '#src/agent/following/opened-items.ts'
import { render } from '#src/lib/testing/render.tsx'
import { toLandedRecord } from '../record/landed-record.ts'
import { aChange } from '../testing/a-change.ts'
import type { PulseRow } from '../trail/group-trail.ts'
import { MainHealthView } from './main-health-view.tsx'
import { type OpenIncident, toHealthEntry } from './main-health.ts'

const minutesAgo = (minutes: number) => Date.now() - minutes * 60_000

const pulse = (given: Partial<PulseRow>): PulseRow => ({
  id: 'p1',
  cause: 'timer',
  status: 'healthy',
  summary: 'All green',
  changeIds: ['c-1'],
  at: minutesAgo(1),
  passedChecks: 3,
  failedChecks: 0,
  ...given,
})
const incident: OpenIncident = {
  id: 'i1',
  placeId: 'server:s',
  fingerprint: 'f',
  source: 'worker',
  status: 'open',
  severity: 'high',
  title: 'Uploads fail',
  summary: 'Since noon',
  occurrences: 3,
  healthyStreak: 0,
  firstSeenAt: '',
  lastSeenAt: minutesAgo(0),
}
const change = aChange({ state: 'attention', landedAt: new Date(minutesAgo(5)).toISOString() })
const entry = toHealthEntry({ change, record: toLandedRecord(change), projectName: 'Server trunk' }, 's', id => id)

const ways = { onResolveIncident: vi.fn(), onRefresh: vi.fn(), onOpenChange: vi.fn() }
const show = (props: Partial<Parameters<typeof MainHealthView>[0]>) =>
  render(
    <div style={{ height: 700, width: 1200 }}>
      <MainHealthView entries={[]} pulses={[]} incidents={[]} {...ways} {...props} />
    </div>,
  )

test('a run tells what it found and what had landed; the change and the incident can be dealt with', async () => {
  await page.viewport(1280, 800)
  show({
    entries: [entry],
    pulses: [pulse({ at: minutesAgo(46) }), pulse({ id: 'p2', at: minutesAgo(90) })],
    incidents: [incident],
  })
  await expect.element(page.getByText('Heartbeat overdue · 46m')).toBeVisible()
  await expect.element(page.getByText('Probes: 3 passed · 0 failed')).toBeVisible()
  await expect.element(page.getByText('· 1 failed check')).toBeVisible()
  await expect.element(page.getByText('Unclaimed · Last seen 1m ago')).toBeVisible()
  await userEvent.click(page.getByRole('button', { name: 'Sync photos once' }).last())
  expect(ways.onOpenChange).toHaveBeenCalledWith('c-1')
  await userEvent.click(page.getByRole('button', { name: 'Mark resolved' }))
  expect(ways.onResolveIncident).toHaveBeenCalledWith('i1')
  await userEvent.click(page.getByRole('button', { name: 'Needs attention' }))
  await expect.element(page.getByText('No flagged runs')).toBeVisible()
  await expect.element(page.getByRole('heading', { level: 1 })).toHaveTextContent('All green')
})

test('a narrow window has room for one run or the list, each with the way to the channels', async () => {
  await page.viewport(700, 800)
  const older = pulse({ id: 'p2', summary: 'Two were late', at: minutesAgo(30) })
  show({ pulses: [pulse({}), older], leading: <button type="button">Channels</button> })
  const channels = page.getByRole('button', { name: 'Channels' })
  const run = page.getByRole('heading', { level: 1 })
  await expect.element(run).toHaveTextContent('All green')
  await expect.element(channels).toBeVisible()
  await userEvent.click(page.getByRole('button', { name: 'Main health list' }))
  const runs = page.getByRole('button', { name: /3\/3 checks/ })
  await expect.poll(() => runs.elements()).toHaveLength(2)
  expect(run.elements()).toHaveLength(0)
  await expect.element(runs.first()).toHaveFocus()
  await expect.element(channels).toBeVisible()
  await userEvent.click(runs.last())
  await expect.element(run).toHaveTextContent('Two were late')
  await userEvent.click(page.getByRole('button', { name: 'Main health list' }))
  showOpenedItems({ health: null })
  await expect.element(run).toHaveTextContent('All green')
})

test('nobody is told that main is healthy before it is known', async () => {
  const { rerender } = show({ pulses: [pulse({})], missing: 'failed', onRetry: () => {} })
  await expect.element(page.getByRole('button', { name: 'Try again' })).toBeVisible()
  await expect.element(page.getByText('Healthy')).not.toBeInTheDocument()
  await expect.element(page.getByText('No landed changes yet')).not.toBeInTheDocument()
  rerender(<MainHealthView entries={[]} pulses={[pulse({})]} incidents={[]} {...ways} />)
  await expect.element(page.getByText('Healthy').first()).toBeVisible()
})
