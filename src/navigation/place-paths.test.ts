import { expect, test } from 'vitest'
import { placeRefOf } from './place-ref.ts'
import { defaultProjectLocation, parseProjectLocation, projectLocationKey } from './project-location.ts'
import { inboxItemPath } from './thread-paths.ts'

test.each([
  ['threadReady', 'p1', '/modules/threads/thing'],
  ['threadStuck', 'p1', '/modules/threads/thing'],
  ['ask', 'p1/thread/t1', '/modules/threads/t1'],
  ['ask', 'p1/thread/t1/thread/t2', '/modules/threads/t1'],
  ['ask', 'p1/thread/', undefined],
  ['ask', 'p1', undefined],
  ['card', 'p1/thread/t1', '/modules/projects/p1/board'],
  ['mention', 'p1/thread/t1', undefined],
] as const)('%s in %s opens %s', (kind, placeId, path) =>
  expect(inboxItemPath({ kind, placeId, thingId: 'thing' })).toBe(path),
)

test.each([
  ['dms', 'cards', { kind: 'dm', dmId: 'cards' }],
  ['s1', 'health', { kind: 'server', serverId: 's1' }],
  ['s1', 'c1', { kind: 'channel', serverId: 's1', channelId: 'c1' }],
])('%s and %s name a place', (sid, cid, place) => expect(placeRefOf(sid, cid)).toEqual(place))

const place = { selected: 'worker:api/v1', view: 'surface', surface: 'load_1', page: 'releases' }
test.each([
  [JSON.stringify(place), place],
  [JSON.stringify({ ...place, surface: '@draft' }), { ...place, surface: '@draft' }],
  [JSON.stringify({ ...place, surface: '1st' }), defaultProjectLocation],
  [JSON.stringify({ ...place, more: 1 }), defaultProjectLocation],
  [JSON.stringify(place).padEnd(131_073), defaultProjectLocation],
  ['', defaultProjectLocation],
])('the stored place %.30s is read', (stored, expected) => expect(parseProjectLocation(stored)).toEqual(expected))

test('a key tells ids apart that hold its own signs', () =>
  expect(projectLocationKey('a","b', 'c', 'tab')).not.toBe(projectLocationKey('a', 'b","c', 'tab')))
