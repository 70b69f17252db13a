import { afterEach, expect, test, vi } from 'vitest'
import type { Fetch } from '#live/read-stream.ts'
import { createBackendClient, type BackendClientOptions } from './backend-client.ts'

const stops: (() => void)[] = []

afterEach(() => {
  for (const stop of stops.splice(0)) stop()
  indexedDB.deleteDatabase('backend-client-test')
})

function connect(options: Partial<BackendClientOptions>) {
  const backend = createBackendClient({ baseUrl: 'https://backend/', dbName: 'backend-client-test', ...options })
  stops.push(() => {
    backend.transport.reset()
    backend.persistence.close()
  })
  return backend
}

const answer = (items: unknown[]) =>
  new Response(JSON.stringify(items), { headers: { 'stream-next-offset': '1', 'stream-closed': 'true' } })

test('a revoked stream takes its rows, views and offset out of the store before anything is read again', async () => {
  const scope = '/streams/server/s1'
  const onScopeRevoked = vi.fn()
  const fetch: Fetch = async url =>
    url.includes(scope)
      ? new Response('', { status: 403 })
      : answer([{ kind: 'scope_revoked', scope, reason: 'Banned' }])
  const { persistence, transport } = connect({ fetch, onScopeRevoked })
  const row = (key: string, serverId: string) => ({ key, version: 1, row: { id: key, serverId } })
  await persistence.saveRecords('channel.Channel', [row('c1', 's1'), row('c2', 's2')])
  await persistence.setViews([
    { id: 'server.mine:{}', data: [{ id: 's1' }] },
    { id: 'server.get:{"id":"s2"}', data: { id: 's2' } },
  ])
  await persistence.setOffset(scope, '7')

  const isReadAgain = new Promise<unknown>(resolve => transport.onReconnect(resolve))
  await transport.subscribe('members:u1:servers', () => {})
  await isReadAgain
  expect((await persistence.loadCollection('channel.Channel')).map(({ key }) => key)).toEqual(['c2'])
  expect((await persistence.loadViews()).map(({ id }) => id)).toEqual(['server.get:{"id":"s2"}'])
  expect(await persistence.getOffset(scope)).toBeUndefined()
  expect(onScopeRevoked.mock.calls).toEqual([[scope, 'Banned']])
})

test.each([
  { baseUrl: '', cookies: 'include' },
  { baseUrl: `${location.origin}/`, cookies: 'include' },
  { baseUrl: 'https://backend/', cookies: undefined },
])('streams of "$baseUrl" are asked for with cookies: $cookies', async ({ baseUrl, cookies }) => {
  const fetch = vi.fn<Fetch>(async () => new Response('{}', { status: 401 }))
  const onUnauthorized = vi.fn()
  const { client, transport } = connect({ baseUrl, fetch, onUnauthorized })
  await expect(client.call('account.me')).rejects.toMatchObject({ status: 401 })
  await transport.subscribe('accounts:u1', () => {})
  const base = new URL(baseUrl, location.origin).origin
  expect(fetch.mock.calls.map(([url, { credentials }]) => [new URL(url, base).href, credentials])).toEqual([
    [`${base}/orpc/account/me`, undefined],
    [`${base}/streams/user/u1?offset=-1`, cookies],
  ])
  expect(onUnauthorized).toHaveBeenCalledTimes(2)
})

test('a stream that got a 401 goes on for who is still signed in', async () => {
  const fetch = vi.fn<Fetch>(async () => answer([{ topic: 'accounts:u1' }]))
  fetch.mockResolvedValueOnce(new Response('', { status: 401 }))
  const onItem = vi.fn()
  await connect({ fetch }).transport.subscribe('accounts:u1', onItem)
  await vi.waitFor(() => expect(onItem).toHaveBeenCalledOnce(), 5000)
})

test('a command that gets no answer fails with words for a person', async () => {
  const { client } = connect({ fetch: () => Promise.reject(new TypeError('Failed to fetch')) })
  await expect(client.call('account.me')).rejects.toThrow('Check your connection, then try again.')
})

test.each([403, 404, 407])('a gateway’s page with a %i answers no read; a write is refused by it', async status => {
  const { client } = connect({ fetch: async () => new Response('<h1>Not here</h1>', { status }) })
  await expect(client.call('server.get', { id: 's1' })).rejects.toThrow('Check your connection')
  await expect(client.call('server.rename', { id: 's1', requestId: 'r1' })).rejects.toMatchObject({ status })
})
