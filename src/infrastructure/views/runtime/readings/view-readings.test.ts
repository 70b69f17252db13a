import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import type { ViewDefinition } from '../../format/view-definition.ts'
import type { Reading } from '../reading.ts'
import { createViewReadings } from './view-readings.ts'

beforeEach(() => void vi.useFakeTimers())
afterEach(() => void vi.useRealTimers())

const source = (id: string) => ({ id, nodeId: 'db', operation: 'inspect' as const, input: { of: id } })
const view = (...ids: readonly string[]): ViewDefinition => ({
  schemaVersion: 1,
  id: 'birds',
  title: 'Birds',
  components: [],
  sources: [...ids.map(source), { id: 'result', nodeId: 'db', operation: 'action-result', input: {} }],
  actions: [{ id: 'search', sourceId: 'a' }],
})
const reading = (more: Partial<Reading> = {}): Reading => ({ checkedAt: 1, data: {}, binding: 'one', ...more })

/** A gateway whose answers the test gives. */
function waiting() {
  const answers: PromiseWithResolvers<Reading>[] = []
  const answer = vi.fn(async () => {
    const next = withResolvers<Reading>()
    answers.push(next)
    return next.promise
  })
  return { answers, onRead: answer }
}

function withResolvers<Value>(): PromiseWithResolvers<Value> {
  const parts = {} as PromiseWithResolvers<Value>
  parts.promise = new Promise((resolve, reject) => Object.assign(parts, { resolve, reject }))
  return parts
}

const settle = () => vi.advanceTimersByTimeAsync(0)

test.each([
  [{ a: 30_000 }, 'manual', 60_000],
  [{ a: 60_000 }, 'scheduled', 60_000],
  [{ a: 60_000, b: 300_000 }, 'scheduled', 300_000],
])('readings that ask for %j: %s, every %d ms', async (waits: Record<string, number>, mode, intervalMs) => {
  const onRead = vi.fn(async (_: string, id: string) => reading({ refreshAfterMs: waits[id] }))
  const readings = createViewReadings(view(...Object.keys(waits)), 0, onRead)
  const stop = readings.mount(3, true)
  await settle()
  expect(readings.getRefresh()).toMatchObject({ mode, intervalMs })
  onRead.mockClear()
  await vi.advanceTimersByTimeAsync(intervalMs - 1)
  expect(onRead).not.toHaveBeenCalled()
  await vi.advanceTimersByTimeAsync(1)
  expect(onRead).toHaveBeenCalledTimes(mode === 'manual' ? 0 : Object.keys(waits).length)
  stop()
  await vi.advanceTimersByTimeAsync(600_000)
  expect(onRead).toHaveBeenCalledTimes(mode === 'manual' ? 0 : Object.keys(waits).length)
})

test('drops what arrives for a hidden view, and reads again at once when it is seen', async () => {
  const gateway = waiting()
  const readings = createViewReadings(view('a'), 0, gateway.onRead)
  readings.mount(0, true)
  await settle()
  gateway.answers[0]?.resolve(reading({ refreshAfterMs: 60_000 }))
  await settle()
  await vi.advanceTimersByTimeAsync(60_000)
  expect(readings.getRefresh().mode).toBe('polling')
  readings.setVisible(false)
  gateway.answers[1]?.resolve(reading({ data: 'late' }))
  await settle()
  expect(readings.get().a).toMatchObject({ loading: false, value: { data: {} } })
  readings.setVisible(true)
  await settle()
  expect(gateway.onRead).toHaveBeenCalledTimes(3)
})

test('waits for calls that hang, and then gives up without another', async () => {
  const gateway = waiting()
  const readings = createViewReadings(view('a', 'b', 'c', 'd'), 0, gateway.onRead)
  readings.mount(0, true)
  await vi.advanceTimersByTimeAsync(25_000)
  expect(readings.get().a?.error).toBe('Couldn’t load this reading. Reading timed out.')
  const done = vi.fn()
  void readings.refresh('d').then(done)
  await vi.advanceTimersByTimeAsync(24_999)
  expect(done).not.toHaveBeenCalled()
  await vi.advanceTimersByTimeAsync(1)
  expect(done).toHaveBeenCalledWith(false)
  expect(gateway.onRead).toHaveBeenCalledTimes(3)
})

test('repeats the last selection, and keeps the last reading when a newer one fails', async () => {
  const onAction = vi.fn(async () => reading({ data: 'owls' }))
  const readings = createViewReadings(view('a'), 0, async () => reading(), onAction)
  readings.mount(0, true)
  await settle()
  expect(await readings.query('a', 'search', { words: 'owl' })).toBe(true)
  onAction.mockRejectedValueOnce(new Error('Gone\nfor now'))
  expect(await readings.refresh('a')).toBe(false)
  expect(onAction).toHaveBeenLastCalledWith('birds', 'search', 0, { words: 'owl' }, false, false)
  expect(readings.get().a).toMatchObject({
    value: { data: 'owls' },
    input: { words: 'owl' },
    error: 'Couldn’t refresh. The last reading is kept. Gone for now',
    reason: 'Gone for now',
  })
})

test('keeps a reviewed result only as long as the connection that it was made over', async () => {
  const onRead = vi.fn(async () => reading())
  const readings = createViewReadings(view('a'), 0, onRead)
  readings.mount(4, true)
  await settle()
  expect(readings.acceptResult('result', reading({ binding: 'two' }), 'one', 4)).toBe(false)
  expect(readings.acceptResult('result', reading(), 'one', 3)).toBe(false)
  expect(readings.acceptResult('result', reading(), 'one', 4)).toBe(true)
  await readings.refresh('a')
  expect(readings.get().result).toBeDefined()
  onRead.mockResolvedValueOnce(reading({ binding: 'two' }))
  await readings.refresh('a')
  expect(readings.get().result).toBeUndefined()
})
