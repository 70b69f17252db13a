import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { streamServer, until } from '#live/testing/stream-server.ts'
import { openZulSubscription, parseLiveNotice, type LiveNotice } from './live-notices.ts'

const times = { createdAt: new Date(0).toISOString(), updatedAt: new Date(5000).toISOString() }
const call = { ...times, id: 'c1', kind: 'run', folder: '/code', state: 'waiting' }
const computer = { ...times, id: 'mac', name: 'studio', projects: [], seenAt: times.createdAt, online: true }
const here = { ...computer, ownerId: 'a/b', folders: ['/code'] }
const changed: LiveNotice = { kind: 'folders', deviceId: 'mac', folders: ['/code'], updatedAt: times.updatedAt }

test.each([
  [{ event: 'computer.called', payload: { ownerId: 'a', call } }, { kind: 'called' }],
  [
    { name: 'called', payload: { ownerId: 'a', deviceId: 'mac', call } },
    { kind: 'called', deviceId: 'mac' },
  ],
  [
    { event: 'cancelled', payload: { ownerId: 'a', ids: ['c1'] } },
    { kind: 'cancelled', ids: ['c1'] },
  ],
  [{ event: 'computer.connected', payload: here }, changed],
  [{ event: 'changed', name: 'called', payload: here }, changed],
  [{ event: 'changed', payload: { folders: ['/'] } }, undefined],
  [{ event: 'other', payload: here }, undefined],
  [null, undefined],
])('%j tells %j', (item, notice) => expect(parseLiveNotice(item)).toEqual(notice))

beforeEach(() => void vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'] }))
afterEach(() => void vi.useRealTimers())

test('the stream of the owner is followed until it is closed', async () => {
  const server = await streamServer()
  const heard: LiveNotice[] = []
  const subscription = openZulSubscription({ baseUrl: server.url, token: 't1' }, 'a/b', notice => heard.push(notice))
  const path = '/streams/user/a%2Fb'
  await until(() => server.followed().includes(path))
  expect(server.headers().authorization).toBe('Bearer t1')

  server.publish(path, { topic: 'members:a/b:servers', event: 'changed', payload: here })
  server.publish(path, { topic: 'members:a/b:computers', event: 'changed', payload: here })
  await until(() => heard.length > 0)
  expect(heard.splice(0)).toEqual([changed])

  server.refusePolls(path, 404)
  await until(() => heard.length > 0)
  expect(heard.splice(0)).toEqual([{ kind: 'reconnected' }])

  await until(() => server.followed().includes(path))
  server.refusePolls(path, 401) // as while the service is deployed
  server.publish(path, { topic: 'members:a/b:computers', event: 'changed', payload: here })
  await until(() => heard.length > 0)
  expect(heard).toEqual([changed])

  subscription.close()
  await until(() => server.followed().length === 0)
  server.stop()
})
