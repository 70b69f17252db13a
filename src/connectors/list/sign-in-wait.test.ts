import { beforeEach, expect, test, vi } from 'vitest'
import type { ConnectorRowData } from '../connector-source.ts'
import { waitForSignIn } from './sign-in-wait.ts'

const inState = (status: ConnectorRowData['status']): ConnectorRowData[] => [
  { name: 'docs', url: 'https://docs.example.com', status, tools: [], signedIn: false },
]
const readRows = vi.fn<() => Promise<ConnectorRowData[]>>()
const onEnd = vi.fn()

beforeEach(() => {
  vi.useFakeTimers()
  vi.resetAllMocks()
  readRows.mockResolvedValue(inState('needs_sign_in'))
  return () => vi.useRealTimers()
})

test.each<[string, () => Promise<ConnectorRowData[]>]>([
  ['signed in', async () => inState('ready')],
  ['refused', async () => inState('failed')],
  ['removed', async () => []],
  ['offline', () => Promise.reject(new Error('offline'))],
])('it ends once the connector is %s', async (_, answer) => {
  waitForSignIn('docs', readRows, onEnd)
  await vi.advanceTimersByTimeAsync(2_499)
  expect(readRows).not.toHaveBeenCalled()
  await vi.advanceTimersByTimeAsync(1)
  expect(onEnd).not.toHaveBeenCalled()
  readRows.mockImplementation(answer)
  await vi.advanceTimersByTimeAsync(2_500)
  expect(onEnd).toHaveBeenCalledOnce()
})

test('it gives up after three minutes, or when it is told to', async () => {
  const stop = waitForSignIn('docs', readRows, onEnd)
  waitForSignIn('docs', readRows, onEnd)
  await vi.advanceTimersByTimeAsync(2_500)
  stop()
  await vi.advanceTimersByTimeAsync(600_000)
  expect(onEnd).toHaveBeenCalledOnce()
  expect(readRows).toHaveBeenCalledTimes(1 + 72)
})
