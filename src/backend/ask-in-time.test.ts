import { expect, test, vi } from 'vitest'
import { askInTime } from './ask-in-time.ts'

vi.stubGlobal('navigator', { onLine: true })

/** A connection that is gone without anybody having been told. */
const silence = (signal: AbortSignal) =>
  new Promise<string>((_, reject) => signal.addEventListener('abort', () => reject(signal.reason)))
const lost = () => Promise.reject(new TypeError('Failed to fetch'))

test.each([
  ['got no answer', silence],
  ['lost its answer', lost],
])('a request that %s is asked what became of it', async (_, first) => {
  const ask = vi.fn(silence).mockImplementationOnce(first).mockResolvedValueOnce('done')
  await expect(askInTime(ask, { maxMs: 5020, isNamed: true })).resolves.toBe('done')
})

test('one that the backend doesn’t recognise isn’t sent again', async () => {
  const ask = vi.fn(silence)
  await expect(askInTime(ask, { maxMs: 20 })).rejects.toThrow('Check your connection')
  expect(ask).toHaveBeenCalledOnce()
})
