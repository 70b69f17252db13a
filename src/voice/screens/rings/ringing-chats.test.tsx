import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { defaultToaster } from '#kit/overlays/toast/toaster.ts'
import { createRingingChats } from './ringing-chats.ts'

beforeEach(() => void vi.useFakeTimers())
afterEach(() => {
  defaultToaster.dismiss()
  vi.useRealTimers()
})

const ring = (dmId: string, at = Date.now()) => ({ dmId, at, from: { id: `${dmId}-caller`, name: `Caller ${dmId}` } })

function start() {
  const parts = { playRing: vi.fn(), tell: vi.fn(), answer: vi.fn(), decline: vi.fn() }
  const toasts = () => defaultToaster.toasts().filter(({ id }) => id.startsWith('ring:'))
  return { ...parts, chats: createRingingChats(parts), toasts, shown: () => toasts().map(({ id }) => id) }
}

test('two chats ring with one sound, until each ring is too old', () => {
  const { chats, playRing, tell, shown } = start()
  const first = ring('a')
  chats.deliver([first, ring('b', Date.now() - 20_000)])
  expect(shown()).toEqual(expect.arrayContaining(['ring:a', 'ring:b']))
  vi.advanceTimersByTime(4_000)
  expect(playRing).toHaveBeenCalledTimes(3)
  vi.advanceTimersByTime(8_000)
  expect(shown()).toEqual(['ring:a'])
  vi.advanceTimersByTime(20_000)
  expect(shown()).toEqual([])
  expect(tell.mock.calls.map(([rings]) => rings.length)).toEqual([2, 1, 0])
  playRing.mockClear()
  chats.deliver([first])
  vi.advanceTimersByTime(10_000)
  expect(playRing).not.toHaveBeenCalled()
})

test.each([28_000, 3_600_000])('a new ring lasts its time also where the clock is %i ms fast', fastBy => {
  const { chats, shown } = start()
  const [old, fresh] = [ring('a', Date.now() - 3_600_000), ring('b', Date.now() - fastBy)]
  chats.deliver([old])
  expect(shown()).toEqual([])
  chats.deliver([old, fresh])
  vi.advanceTimersByTime(28_000)
  expect(shown()).toEqual(['ring:b'])
  vi.advanceTimersByTime(4_000)
  expect(shown()).toEqual([])
})

test('a declined ring stays away, and the next one comes', async () => {
  const { chats, decline, playRing, toasts, shown } = start()
  const first = ring('a')
  chats.deliver([first])
  await toasts()[0]?.cancel?.onCancel?.(new Event('click'), { source: 'mouse' })
  expect(decline.mock.calls).toEqual([['a']])
  playRing.mockClear()
  chats.deliver([first])
  expect([shown(), playRing.mock.calls.length]).toEqual([[], 0])
  chats.deliver([ring('a', first.at + 1)])
  expect([shown(), playRing.mock.calls.length]).toEqual([['ring:a'], 1])
})

test('the chat whose call one is in rings no more', () => {
  const { chats, shown } = start()
  chats.deliver([ring('a'), ring('b')])
  chats.setCurrentChat('a')
  expect(shown()).toEqual(['ring:b'])
  chats.stop()
  expect(shown()).toEqual([])
})
