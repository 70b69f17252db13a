import { once } from 'node:events'
import { mkdirSync } from 'node:fs'
import { createServer } from 'node:http'
import { join } from 'node:path'
import { text } from 'node:stream/consumers'
import { addBreadcrumb, captureEvent, captureException, flush, getClient, startSpan } from '@sentry/electron/main'
import { app } from 'electron'
import { afterAll, expect, test, vi } from 'vitest'
import { eventually } from '#core/testing/eventually.ts'
import { control } from '#standin'

/** What arrived, by the path it was sent to. */
const got: { readonly path: string; readonly body: string }[] = []
const server = createServer((request, answer) => {
  void text(request).then(body => {
    got.push({ path: request.url?.split('?')[0] ?? '', body })
    answer.end(JSON.stringify({ data: { sentryDsn: dsn } }))
  })
})
await once(server.listen(0, '127.0.0.1'), 'listening')
afterAll(() => void server.close())
const address = server.address()
const host = `127.0.0.1:${typeof address === 'object' && address?.port}`
const dsn = `http://key@${host}/1`
vi.stubEnv('QUORVEX_BACKEND_URL', `http://${host}`)

const { startTelemetry } = await import('./telemetry.ts')
vi.spyOn(console, 'error').mockReturnValue()

/** What the application does when nobody else caught an error. */
const uncaught = new Map<string | symbol, (reason?: unknown) => void>()
const on = vi.spyOn(process, 'on').mockImplementation((event, listener) => {
  uncaught.set(event, listener)
  return process
})
startTelemetry()
on.mockRestore()

const sentTo = (path: string) => got.filter(sent => sent.path === path).map(({ body }) => body)
const reports = () => sentTo('/api/client-errors').map(body => JSON.parse(body))

test('an error is reported once in a while, and not before the application is ready', async () => {
  const now = vi.spyOn(performance, 'now').mockReturnValue(0)
  const error = new Error(`In /home/ann/${'x'.repeat(500)}`)
  error.stack = Array.from({ length: 20 }, (_, line) => `  line ${line}`).join('\n')
  uncaught.get('uncaughtException')?.(error)
  control.do.ready()
  now.mockReturnValue(29_999)
  uncaught.get('uncaughtException')?.(error)
  now.mockReturnValue(30_000)
  uncaught.get('uncaughtException')?.(error)
  uncaught.get('uncaughtException')?.(error)
  uncaught.get('uncaughtException')?.(null)
  uncaught.get('unhandledRejection')?.()
  now.mockRestore()

  await eventually(() => expect(reports()).toHaveLength(3))
  const about = { surface: 'desktop', level: 'error', release: 'quorvex@0.1.0' }
  const title = `In <HOME>/${'x'.repeat(500)}`.slice(0, 190)
  const frame = 'line 0\nline 1\nline 2\nline 3\nline 4\nline 5\nline 6\nline 7'
  expect(reports()).toEqual([
    { ...about, title, culprit: 'line 1', frame },
    ...[
      ['Desktop main error', 'uncaughtException'],
      ['Unhandled rejection', 'unhandledRejection'],
    ].map(([text, event]) => ({ ...about, title: text, culprit: `desktop main:${event}`, frame: text })),
  ])
})

test('error monitoring starts when the backend names a project, and learns no secrets', async () => {
  await eventually(() => expect(getClient()?.getDsn()?.host).toBe('127.0.0.1'))
  got.length = 0
  const secret = `ghp_${'a'.repeat(20)}`
  addBreadcrumb({ message: `with ${secret}` })
  // The backend has heard of a rejection without a reason by the time that the monitoring does.
  const [monitor] = process.listeners('unhandledRejection').filter(({ name }) => name === 'sendUnhandledPromise')
  monitor?.(undefined, Promise.resolve())
  captureException(new Error(`Thrown with ${secret}`))
  captureEvent({ message: 'Only a warning', level: 'warning' })
  startSpan({ name: `GET https://a.test/?token=${secret}` }, () => {})
  await flush()

  const sent = sentTo('/api/1/envelope/')
  expect(sent.some(body => body.includes('Thrown with [REDACTED]'))).toBe(true)
  expect(sent.some(body => body.includes('GET https://a.test/?token=[REDACTED]'))).toBe(true)
  expect(got.filter(({ body }) => body.includes(secret))).toEqual([])
  await eventually(() => expect(reports()).toHaveLength(2))
  expect(
    reports()
      .map(({ title, level }) => `${level}: ${title}`)
      .toSorted(),
  ).toEqual(['error: Thrown with [REDACTED]', 'warning: Only a warning'])
})

test('the next start knows the project at once, and a full disk is no error', async () => {
  mkdirSync(join(app.getPath('userData'), 'telemetry.tmp'), { recursive: true }) // nothing can be written there
  got.length = 0
  const startSentry = vi.fn()
  vi.doMock('./telemetry/sentry.ts', () => ({ startSentry }))
  vi.resetModules()
  const next = await import('./telemetry.ts')
  const keep = vi.spyOn(process, 'on').mockReturnValue(process)
  next.startTelemetry()
  keep.mockRestore()
  expect(startSentry.mock.calls).toEqual([[dsn, undefined]])
  const failed = vi.fn()
  process.once('unhandledRejection', failed)
  await eventually(() => expect(sentTo('/api/telemetry-config')).toHaveLength(1))
  await new Promise(resolve => setTimeout(resolve, 50))
  process.off('unhandledRejection', failed)
  expect(failed).not.toHaveBeenCalled()
})
