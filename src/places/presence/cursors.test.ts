import { expect, test } from 'vitest'
import { createListeners } from '#src/lib/listeners.ts'
import type { CursorEvent, CursorSample } from './cursor-feed.ts'
import { cursorColor, cursorStore, interpolateCursor } from './cursor-store.ts'
import { presenceRoomKey } from './presence-room-key.ts'

test.each([
  [{ board: 's1', channel: 'c1' }, 'board:s1'],
  [{ dm: 'd1' }, 'dm:d1'],
  [{ project: 'p1', thread: 't1', page: 'chat' }, 'project:p1:thread:t1'],
  [{ project: 'p1', page: 'chat' }, 'project:p1:chat'],
  [{ project: 'p1', channel: 'c1' }, undefined],
  [{ channel: 'c1' }, 'channel:c1'],
  [{}, undefined],
])('the room of %j is %s', (place, key) => expect(presenceRoomKey(place)).toBe(key))

test('a cursor has the colour of its id', () => {
  expect(['a', 'bot', ''].map(cursorColor)).toEqual([
    'oklch(55.5% 0.163 48.998)',
    'oklch(50% 0.134 242.749)',
    'oklch(51.8% 0.253 323.949)',
  ])
})

const sample = (at: number, x = at / 100): CursorSample => ({ id: 'a', name: 'Ana', x, y: 0, at, bot: false })

test.each([
  [-5, 0],
  [25, 0.25],
  [50, 0.5],
  [75, 0.75],
  [400, 1],
])('at %i the cursor is at %f', (time, x) => {
  expect(interpolateCursor([sample(0), sample(50), sample(100)], time).x).toBe(x)
})

test('the list tells who is there, not every move, and forgets all when nobody watches', () => {
  const events = createListeners<[CursorEvent]>()
  const store = cursorStore({ subscribe: events.add })
  let told = 0
  const stop = store.subscribe(() => told++)
  for (let at = 0; at < 10; at++) events.tell(sample(at))
  events.tell({ ...sample(10), id: 'a:bot', bot: true })
  expect(store.read().map(({ id, samples }) => [id, samples.length])).toEqual([
    ['a', 8],
    ['a:bot', 1],
  ])
  events.tell({ id: 'a:bot', away: true })
  events.tell({ id: 'nobody', away: true })
  expect([told, store.read().length]).toEqual([3, 1])
  stop()
  expect([store.read(), events.count()]).toEqual([[], 0])
})
