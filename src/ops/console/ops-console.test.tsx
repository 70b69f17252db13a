import { createMemoryHistory, createRootRoute, createRoute, createRouter, RouterProvider } from '@tanstack/react-router'
import { expect, test } from 'vitest'
import { page, userEvent } from 'vitest/browser'
import { checkExamples } from '#design/testing/check-examples.tsx'
import { RpcError } from '#frontend/live/rpc-error.ts'
import { defaultToaster } from '#kit/overlays/toast/toaster.ts'
import { renderWith } from '#src/backend/modules/testing/render-with.tsx'
import { fakeBackend, lateAnswer } from '#src/records/testing/fake-backend.ts'
import { sampleOpsData as data } from '../testing/sample-ops-data.ts'
import { OpsConsole } from './ops-console.tsx'
import * as sectionsExamples from './ops-sections.examples.tsx'

const reads = {
  'ops.overview': () => data.overview,
  'ops.listFlags': () => ({ items: data.flags }),
  'ops.listErrors': () => ({ items: data.errors, hourlyTotals: data.hourlyErrorTotals }),
  'ops.listTriageRuns': () => data.triage,
  'ops.listAudit': () => ({ items: data.audit }),
  'ops.listUsers': () => ({ items: data.users }),
  'ops.listServers': () => ({ items: data.servers }),
  'ops.listTenants': () => ({ items: data.tenants }),
  'ops.telemetry': ({ windowDays }: Record<string, unknown>) => telemetryOf(windowDays),
}
const telemetryOf = (windowDays: unknown) => ({
  ...data.telemetry,
  growth: { ...data.telemetry.growth, windowDays },
})

function open(url: string, answers: Parameters<typeof fakeBackend>[0] = {}) {
  const backend = fakeBackend({ ...reads, ...answers })
  const root = createRootRoute()
  const console = createRoute({ getParentRoute: () => root, path: '/ops', component: OpsConsole })
  const section = createRoute({ getParentRoute: () => console, path: '$section' })
  const home = createRoute({ getParentRoute: () => root, path: '/' })
  const routeTree = root.addChildren([home, console.addChildren([section])])
  const router = createRouter({ routeTree, history: createMemoryHistory({ initialEntries: [url] }) })
  renderWith(backend, <RouterProvider router={router} />, 'u1')
  return backend
}
const button = (name: string | RegExp) => page.getByRole('button', { name, exact: true })
const notices = () => defaultToaster.toasts().map(({ title }) => title)
const refuse = (message: string) => {
  throw new RpcError('FORBIDDEN', message, 403)
}

test('everybody can use it', () => checkExamples(sectionsExamples))

test('a first load of which one read fails shows nothing but why, and a later one keeps what is there', async () => {
  const { answers } = open('/ops/nowhere', { 'ops.listTenants': () => refuse('Only operators may see this') })
  await expect.element(page.getByText('Operator access required')).toBeVisible()
  await expect.element(page.getByText('Only operators may see this')).toBeVisible()
  Object.assign(answers, reads)
  await userEvent.click(button('Refresh telemetry'))
  await expect.element(page.getByText('Needs attention')).toBeVisible()
  Object.assign(answers, { 'ops.listTenants': () => refuse('Only operators may see this') })
  await userEvent.click(button('Refresh telemetry'))
  await expect.element(page.getByText('Needs attention')).toBeVisible()
  expect(page.getByText('Operator access required').query()).toBeNull()
})

test('a write is told and followed by a full load; a refused one only says why', async () => {
  const backend = open('/ops/flags', { 'ops.setFlag': () => refuse('Value does not match this flag type') })
  const more = button('Increase Default voice cap hours')
  await userEvent.click(more)
  await expect.poll(notices).toContain('Value does not match this flag type')
  const before = backend.called().length
  Object.assign(backend.answers, { 'ops.setFlag': () => data.flags[2] })
  await userEvent.click(more)
  await expect.poll(notices).toContain('Updated voice-cap-hours to 70')
  const readSince = () =>
    backend
      .called()
      .slice(before)
      .filter(name => Object.hasOwn(reads, name))
  await expect.poll(readSince).toEqual(Object.keys(reads))
  const reason = 'Updated voice-cap-hours to 70 via ops console'
  const told = expect.objectContaining({ value: 70, reason, requestId: expect.any(String) })
  expect(backend.inputs().slice(before)).toContainEqual(told)
})

test('the window and the figures agree, whatever becomes of a load', async () => {
  const late = lateAnswer()
  const { answers } = open('/ops/growth')
  await expect.element(page.getByText(/last 7 days/)).toBeVisible()
  Object.assign(answers, { 'ops.telemetry': late.answer })
  await userEvent.click(page.getByRole('radio', { name: '30d' }))
  await expect.element(page.getByText(/last 7 days/)).toBeVisible()
  Object.assign(answers, reads)
  await userEvent.click(page.getByRole('radio', { name: '14d' }))
  await expect.element(page.getByText(/last 14 days/)).toBeVisible()
  late.resolve(telemetryOf(30))
  Object.assign(answers, { 'ops.telemetry': () => refuse('Later') })
  await userEvent.click(page.getByRole('radio', { name: '30d' }))
  await expect.element(page.getByRole('radio', { name: '14d' })).toBeChecked()
  await expect.element(page.getByText(/last 14 days/)).toBeVisible()
})

test('the inspector leads to related records and back', async () => {
  open('/ops')
  await expect.element(page.getByText('Needs attention')).toBeVisible()
  await userEvent.keyboard('{Control>}k{/Control}')
  await userEvent.keyboard('mara lind{Enter}')
  const inspector = page.getByRole('complementary', { name: 'Support inspector' })
  const title = inspector.getByRole('heading', { level: 2 })
  await expect.element(title).toHaveTextContent('Mara Lindqvist')
  await userEvent.click(inspector.getByRole('button', { name: 'Tidepool ↗' }).first())
  await expect.element(inspector).toHaveFocus()
  await userEvent.click(inspector.getByRole('button', { name: 'Tidepool ↗' }))
  await expect.element(inspector.getByText('Server controls')).toBeVisible()
  await userEvent.click(inspector.getByRole('button', { name: '← Back to Tidepool' }))
  await expect.element(inspector.getByText('Linked servers')).toBeVisible()
  await userEvent.click(inspector.getByRole('button', { name: '← Back to Mara Lindqvist' }))
  await expect.element(title).toHaveTextContent('Mara Lindqvist')
  await userEvent.click(inspector.getByRole('button', { name: 'Close inspector' }))
  expect(inspector.query()).toBeNull()
})

test('credits whose answer was lost are read again, and carry the same id when they are granted again', async () => {
  const ids: unknown[] = []
  const lost = ({ requestId }: Record<string, unknown>) => {
    ids.push(requestId)
    throw new TypeError('Failed to fetch')
  }
  const backend = open('/ops/users', { 'ops.supportAction': lost })
  await userEvent.click(button('Ben Okafor'))
  const loads = () => backend.called().filter(name => name === 'ops.telemetry').length
  const loadedBefore = loads()
  await userEvent.click(button('+$25'))
  await expect.poll(notices).toContainEqual(expect.stringContaining('Support action failed'))
  await expect.poll(loads).toBe(loadedBefore + 1) // it may have been done
  await userEvent.click(button('+$25'))
  await expect.poll(() => ids).toHaveLength(2)
  expect(ids[1]).toBe(ids[0])
})

test('what stands in a row acts alone, and a double press grants once', async () => {
  await page.viewport(1300, 900)
  const late = lateAnswer()
  const backend = open('/ops/users', { 'ops.supportAction': late.answer, 'ops.resolveError': () => data.errors[0] })
  const inspector = page.getByRole('complementary', { name: 'Support inspector' })
  await userEvent.click(button('Tidepool').first())
  await expect.element(inspector.getByText('Linked servers')).toBeVisible()
  await userEvent.click(button('Ben Okafor'))
  await userEvent.click(button('Close inspector'))
  await expect.element(button('Ben Okafor')).toHaveFocus()
  await userEvent.keyboard('{Enter}')
  await userEvent.dblClick(button('+$25'))
  const grants = () => backend.called().filter(name => name === 'ops.supportAction')
  expect(grants()).toHaveLength(1)
  await userEvent.click(page.getByRole('button', { name: /^Errors & Health/ }))
  await userEvent.click(button('Resolve'))
  await expect.poll(notices).toContain('Marked error resolved')
  expect(page.getByText('Copy stack').query()).toBeNull()
})
