import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { FakeSocket } from '#src/lib/testing/fake-socket.ts'
import { render } from '#src/lib/testing/render.tsx'
import { botCursorFeed, type CursorEvent } from './cursor-feed.ts'
import { CursorOverlay } from './cursor-overlay.tsx'
import { usePresenceRoom } from './use-presence-room.ts'

beforeEach(() => {
  FakeSocket.all = []
  vi.stubGlobal('WebSocket', FakeSocket)
  vi.useFakeTimers()
})
afterEach(() => {
  vi.useRealTimers()
  vi.unstubAllGlobals()
})

function join() {
  const heard: CursorEvent[] = []
  function Screen() {
    const { ref, feed } = usePresenceRoom('channel:c1', 'me')
    return (
      <div ref={ref} style={{ position: 'fixed', left: 0, top: 0, width: 200, height: 100 }}>
        <div id="message-m1" style={{ height: 20 }} />
        {feed && (
          <CursorOverlay
            feed={{ subscribe: listener => feed.subscribe(event => (heard.push(event), listener(event))) }}
          />
        )}
      </div>
    )
  }
  const { host, unmount } = render(<Screen />)
  const socket = FakeSocket.all.at(-1)
  const area = host.firstElementChild
  if (!socket || !area) throw new Error('No room')
  const point = (type: string, clientX = 0) =>
    area.dispatchEvent(new PointerEvent(type, { clientX, clientY: 50, bubbles: type === 'pointermove' }))
  return { heard, host, socket, point, unmount }
}

test('a moving pointer is sent every 50 ms, always where it is by then, and taken back once', () => {
  const { socket, point } = join()
  expect(socket.url).toMatch(/^ws.*\/presence\/channel%3Ac1$/)
  point('pointermove', 10)
  socket.open()
  point('pointerleave')
  expect(socket.sent).toEqual([])
  for (let x = 0; x <= 100; x += 10) {
    point('pointermove', x)
    vi.advanceTimersByTime(10)
  }
  expect(socket.sent).toEqual([0, 0.2, 0.45].map(x => ({ type: 'presence.cursor', x, y: 0.5 })))
  point('pointerleave')
  point('pointerleave')
  vi.advanceTimersByTime(100)
  expect(socket.sent.slice(3)).toEqual([{ type: 'presence.away' }])
  botCursorFeed.tell({ id: 'bot', name: 'Scout', x: 0, y: 0, at: 0, bot: true })
  expect(socket.sent.at(-1)).toEqual({ type: 'presence.bot', name: 'Scout', x: 0, y: 0 })
})

test('others and what bots point at are shown, but not one’s own other window', () => {
  const { heard, socket, host } = join()
  socket.open()
  const cursor = { id: 'p', name: 'Ana', x: 0.5, y: 0.5 }
  socket.say('presence.cursor', { ...cursor, userId: 'me' })
  socket.say('presence.cursor', { ...cursor, userId: 'ana' })
  socket.say('presence.cursor', { id: 'p' })
  socket.say('presence.anchor', { id: 'b', name: 'Scout', target: 'message:m1', ttl: 1000 })
  expect(heard).toMatchObject([
    { id: 'p', x: 0.5, bot: false },
    { id: 'b', x: 0.6, y: 0.1, bot: true },
  ])
  host.querySelector('#message-m1')?.remove()
  vi.advanceTimersByTime(2000)
  socket.say('presence.away', { id: 'p' })
  expect(heard.slice(2)).toEqual(['b', 'p', 'p:bot'].map(id => ({ id, away: true })))
})

test('a lost room is opened again less and less often, and given up in the end', async () => {
  const { socket, unmount } = join()
  const opened = () => FakeSocket.all.length
  const before = opened()
  socket.open()
  socket.close()
  for (const [index, seconds] of [1, 2, 5, 15, 30].entries()) {
    await vi.advanceTimersByTimeAsync(seconds * 1000 - 1)
    expect(opened()).toBe(before + index)
    await vi.advanceTimersByTimeAsync(1)
    expect(opened()).toBe(before + index + 1)
    FakeSocket.all.at(-1)?.close()
  }
  await vi.advanceTimersByTimeAsync(100_000)
  expect(opened()).toBe(before + 5)
  unmount()
})

test('a room that is left while it opens is closed at once', () => {
  const { socket, unmount } = join()
  unmount()
  socket.open()
  expect(socket.readyState).toBe(3)
  vi.advanceTimersByTime(100_000)
  expect(FakeSocket.all.at(-1)).toBe(socket)
})
