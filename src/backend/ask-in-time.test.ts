import { expect, onTestFinished, test, vi } from 'vitest'
import { findConnection, loseConnection, waitForConnection } from '#live/try-again.ts'
import { endSession } from '#src/lib/session-scope.ts'
import { askInTime } from './ask-in-time.ts'

vi.stubGlobal('navigator', { onLine: true })

/** A connection that is gone without anybody having been told. */
const silence = (signal: AbortSignal) =>
  new Promise<string>((_, reject) => signal.addEventListener('abort', () => reject(signal.reason)))
const lost = (): Promise<string> => Promise.reject(new TypeError('Failed to fetch'))

test.each([
  ['got no answer', silence],
  ['lost its answer', lost],
])('a request that %s is asked what became of it', async (_, first) => {
  const ask = vi.fn(silence).mockImplementationOnce(first).mockResolvedValueOnce('done')
  await expect(askInTime(ask, { maxMs: 5020, isNamed: true })).resolves.toBe('done')
})

test('an answer that was lost is asked for once the connection is back; without one nobody waits', async () => {
  const ask = vi.fn(lost)
  const asking = askInTime(ask, { isNamed: true })
  await vi.waitFor(() => expect(ask).toHaveBeenCalledTimes(2))
  loseConnection()
  await expect(askInTime(lost, { isNamed: true })).rejects.toThrow('Check your connection')
  ask.mockResolvedValue('done')
  findConnection()
  await expect(asking).resolves.toBe('done')
})

test('a connection isn’t taken for back because the clock was set back', async () => {
  loseConnection()
  findConnection()
  const now = Date.now() - 3_600_000
  const clock = vi.spyOn(Date, 'now').mockReturnValue(now)
  onTestFinished(() => clock.mockRestore())
  await expect(waitForConnection(0, now, new AbortController().signal)).resolves.toBe(false)
})

test('one that the backend doesn’t recognise isn’t sent again', async () => {
  const ask = vi.fn(silence)
  await expect(askInTime(ask, { maxMs: 20 })).rejects.toThrow('Check your connection')
  expect(ask).toHaveBeenCalledOnce()
})

test('what got no answer isn’t asked in the name of the next person', async () => {
  const ask = vi.fn(lost)
  const asking = askInTime(ask, { isNamed: true })
  await vi.waitFor(() => expect(ask).toHaveBeenCalledTimes(2))
  endSession()
  await expect(asking).rejects.toThrow()
  findConnection()
  expect(ask).toHaveBeenCalledTimes(2)
})
