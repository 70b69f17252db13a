import { expect, test } from 'vitest'
import { viewId } from '#core/stable-json.ts'
import { recordInScope, viewInScope } from './revoked-scope.ts'

const entity = (topic: string) => `/streams/entity/${encodeURIComponent(topic)}`

test.each([
  ['/streams/server/s1', { serverId: 's1' }, true],
  ['/streams/server/s1', { placeId: 'server:s1' }, true],
  ['/streams/server/s1', { scopeId: 's1' }, true],
  ['/streams/server/s1', { owner: 'server:s1' }, true],
  ['/streams/server/s1', { owner: 's1', placeId: 's1', serverId: 's2' }, false],
  ['/streams/project/p%201', { projectId: 'p 1' }, true],
  ['/streams/project/p1', { placeId: 'p1/docs' }, true],
  ['/streams/project/p1', { placeId: 'p12' }, false],
  ['/streams/user/u1', { id: 'u1', scopeId: 'u1' }, false],
  ['/streams/other/s1', { id: 's1' }, false],
  ['/streams/server/%', { serverId: '%' }, true],
  [entity('places:dm:d1:messages'), { placeId: 'dm:d1' }, true],
  [entity('places:dm:d1:messages'), { id: 'd1', placeId: 'dm:d2' }, false],
  [entity('servers:s1:bans'), { serverId: 's1' }, true],
  [entity('direct-chats:d1'), { scopeId: 'dm:d1' }, true],
  [entity('direct-chats:d1'), { id: 'd1' }, true],
  [entity('presence:channel:c1'), { scopeId: 'channel:c1' }, true],
  [entity('bots:b1:invites'), { id: 'b1' }, true],
  [entity('threads:row'), {}, true],
  [entity('threads:t1'), { placeId: 't1' }, false],
  [entity('ops:global'), { scopeId: 'ops:global' }, true],
])('with %s revoked, a record with %o goes: %s', (scope, row, goes) => {
  expect(recordInScope({ key: 'row', row }, scope)).toBe(goes)
})

test('a view goes when its input or anything in its data belongs to the stream', () => {
  const revoked = (id: string, data: unknown) => viewInScope({ id, data }, '/streams/server/s1')
  expect(revoked(viewId('channel', 'list', { serverId: 's1' }), [])).toBe(true)
  expect(revoked(viewId('server', 'mine', {}), { items: [{ id: 's0' }, { id: 's1' }] })).toBe(true)
  expect(revoked('server.mine', [[{ deep: { serverId: 's1' } }]])).toBe(true)
  expect(revoked(viewId('server', 'mine', {}), { items: [{ id: 's0', name: 's1' }, null] })).toBe(false)
})
