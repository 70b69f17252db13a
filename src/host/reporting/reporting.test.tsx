import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { onAnalyticsIdentity, startAnalytics } from './analytics.ts'
import { clientErrorParts, installErrorHooks, reportClientError } from './client-errors.ts'
import { fetchTelemetryConfig, type TelemetryConfig } from './telemetry-config.ts'

const client = { identify: vi.fn(), reset: vi.fn(), register: vi.fn() }
vi.mock(import('./posthog.ts'), () => ({ startPosthog: () => client }) as object)

const request = vi.fn(async (_url: string, _init: { readonly body: string }) => Response.json({}))
const reports = () => request.mock.calls.map(([, { body }]) => JSON.parse(body) as Record<string, string>)

beforeEach(() => {
  vi.stubGlobal('fetch', request)
  vi.useFakeTimers({ toFake: ['Date'] })
})
afterEach(() => {
  request.mockClear()
  vi.useRealTimers()
  vi.unstubAllGlobals()
})

test('an error is told without secrets, and half a secret counts as one', () => {
  const token = `ghp_${'a'.repeat(36)}`
  const error = new TypeError(`${'x'.repeat(180)} ${token}`)
  error.stack = `TypeError: no\n\n  at read (C:\\Users\\ana\\app.js:1)\n${'  at more\n'.repeat(9)}`
  const parts = clientErrorParts(error, ' ')
  expect(parts).toEqual({
    title: `${'x'.repeat(180)} [REDACTED`,
    culprit: 'at read (<HOME>\\app.js:1)',
    frame: `TypeError: no\nat read (<HOME>\\app.js:1)${'\nat more'.repeat(6)}`,
  })
  expect(clientErrorParts(new TypeError(' '), 'here')).toMatchObject({ title: 'TypeError', culprit: 'here' })
  expect(clientErrorParts(' ', '')).toMatchObject({ title: 'Unhandled client error', culprit: location.pathname })
})

test('the same error is told once in 30 seconds', () => {
  const report = (title: string) => reportClientError(title, { culprit: 'loop' })
  report('First')
  report('First')
  vi.advanceTimersByTime(30_000)
  report('First')
  report('ResizeObserver loop completed with undelivered notifications.')
  expect(reports()).toHaveLength(2)
  for (let count = 0; count < 64; count++) report(`Other ${count}`)
  report('First')
  expect(reports().at(-1)).toEqual({
    title: 'First',
    culprit: 'loop',
    frame: 'First',
    surface: 'web',
    level: 'error',
    release: 'web',
  })
})

test('what nobody catches is told, as long as the hooks are there', () => {
  const stop = installErrorHooks()
  const options = { promise: Promise.resolve(), cancelable: true }
  window.dispatchEvent(new PromiseRejectionEvent('unhandledrejection', options))
  window.dispatchEvent(new PromiseRejectionEvent('unhandledrejection', { ...options, reason: new Error('Refused') }))
  window.dispatchEvent(new ErrorEvent('error', { message: 'Broken', filename: 'a.js', lineno: 2, colno: 3 }))
  stop()
  window.dispatchEvent(new ErrorEvent('error', { message: 'Later' }))
  expect(reports().map(({ title, culprit }) => [title, culprit])).toEqual([
    ['Unhandled promise rejection', 'unhandledrejection'],
    ['Refused', 'unhandledrejection'],
    ['Broken', 'a.js:2:3'],
  ])
})

test.each([
  [200, { posthogKey: 3, posthogHost: 'https://x.example', more: 1 }, 'https://x.example'],
  [401, { posthogHost: 'https://x.example' }, ''],
  [200, '<html>', ''],
])('usage settings of a %i answer', async (status, body, posthogHost) => {
  request.mockResolvedValueOnce(new Response(typeof body === 'string' ? body : JSON.stringify(body), { status }))
  expect(await fetchTelemetryConfig()).toEqual({ posthogKey: null, posthogHost, distinctId: null, environment: null })
})

test('only the latest run says who is here', async () => {
  const heard = vi.fn()
  const stop = onAnalyticsIdentity(heard)
  const ana: TelemetryConfig = { posthogKey: 'k', posthogHost: 'h', distinctId: 'ana', environment: 'staging' }
  await startAnalytics(true, async () => ana)
  expect([client.identify.mock.calls, client.register.mock.calls]).toEqual([[['ana']], [[{ environment: 'staging' }]]])

  const answer = Promise.withResolvers<TelemetryConfig>()
  const late = startAnalytics(true, () => answer.promise)
  await startAnalytics(false, () => Promise.reject(new Error('offline')))
  answer.resolve(ana)
  await late
  expect(heard.mock.calls).toEqual([['ana'], [null]])
  expect([client.identify.mock.calls.length, client.reset.mock.calls.length]).toEqual([1, 1])
  stop()
  reportClientError('Named', { surface: 'desktop' })
  expect(reports().at(-1)?.release).toBe('staging')
})
