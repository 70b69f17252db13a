import { beforeEach, expect, test } from 'vitest'
import { RpcError } from '#frontend/live/rpc-error.ts'
import type { Connector } from '#modules/connector/data.ts'
import { sampleConnector } from '#modules/testing/sample-rows.ts'
import { renderWith } from '#src/backend/modules/testing/render-with.tsx'
import { fakeBackend } from '#src/records/testing/fake-backend.ts'
import { useServerConnectors } from './use-server-connectors.ts'

const at = '2026-01-01T00:00:00.000Z'
const placeId = 'server:s'
const refused =
  (code: string, message = '') =>
  () => {
    throw new RpcError(code, message, 409)
  }
const bound = { kind: 'connector', thingId: 'new', placeId, attachedBy: 'me', attachedAt: at }

let stored: Connector[] = []
let backend: ReturnType<typeof fakeBackend>
let server: ReturnType<typeof useServerConnectors>

beforeEach(async () => {
  stored = [sampleConnector('a'), sampleConnector('gone', { status: 'removed' })]
  backend = fakeBackend({
    'connector.listForPlace': ({ before, limit }) => {
      const from = stored.findIndex(({ id }) => id === before) + 1
      return stored.slice(from, from + Number(limit))
    },
    'connector.create': () => sampleConnector('new'),
    'connector.update': () => sampleConnector('a', { auth: { kind: 'oauth' } }),
    'connector.startSignIn': () => ({ url: 'https://docs.example.com/sign-in' }),
    'connector.remove': () => sampleConnector('new', { status: 'removed' }),
    'binding.attach': () => bound,
    'binding.detach': () => ({ ...bound, detachedBy: 'me', detachedAt: at }),
  })
})

const writes = () => backend.called().filter(name => name !== 'connector.listForPlace')

async function follow() {
  function Follower() {
    server = useServerConnectors('s')
    return null
  }
  renderWith(backend, <Follower />)
  await expect.poll(() => server.ready).toBe(true)
}

test('old connectors show however many were removed since', async () => {
  stored = [
    ...Array.from({ length: 200 }, (_, index) => sampleConnector(`gone-${index}`, { status: 'removed' })),
    ...stored,
  ]
  await follow()
  await expect.poll(() => server.connectors.map(({ id }) => id)).toEqual(['a'])
  stored = [sampleConnector('b'), ...stored]
  expect((await server.read()).map(({ id }) => id)).toEqual(['b', 'a'])
})

test('a sign-in that ends elsewhere shows', async () => {
  stored = [sampleConnector('a', { status: 'needsSignIn' })]
  await follow()
  await expect.poll(() => backend.topics()).toContain('connectors:a')
  stored = [sampleConnector('a')]
  backend.publish('connectors:a', 'updated', stored[0])
  await expect.poll(() => server.connectors[0]?.status).toBe('connected')
})

test('a token of blanks is none, and being attached already is as good', async () => {
  backend.answers['binding.attach'] = refused('ALREADY_ATTACHED')
  await follow()
  await server.add({ name: 'docs', url: 'https://docs.example.com/mcp' }, { token: '  ' })
  const created = backend.inputs().find(input => Object.hasOwn(Object(input), 'url'))
  expect(Object.keys(Object(created)).toSorted()).toEqual(['name', 'placeId', 'requestId', 'url'])
})

test('a connector that no thread could use doesn’t stay', async () => {
  backend.answers['binding.attach'] = refused('UNKNOWN_PLACE', 'No place with this id')
  backend.answers['binding.detach'] = refused('NOT_ATTACHED')
  await follow()
  const adding = server.add({ name: 'docs', url: 'https://docs.example.com/mcp' })
  await expect(adding).rejects.toThrow('The connector wasn’t added. Try again.')
  expect(writes()).toEqual(['connector.create', 'binding.attach', 'binding.detach', 'connector.remove'])
})

test('a connector that can’t be taken away at once goes later', async () => {
  backend.answers['binding.attach'] = backend.answers['binding.detach'] = refused('SERVER_FAILED')
  await follow()
  await expect(server.add({ name: 'docs', url: 'https://docs.example.com/mcp' })).rejects.toThrow('wasn’t added')
  await expect.poll(writes).toContain('connector.remove')
})

test('one that isn’t attached can be removed, one that stays attached can’t', async () => {
  await follow()
  backend.answers['binding.detach'] = refused('NOT_ATTACHED')
  await server.remove('a')
  backend.answers['binding.detach'] = refused('FORBIDDEN', 'Not yours')
  await expect(server.remove('a')).rejects.toThrow('Not yours')
  expect(writes()).toEqual(['binding.detach', 'connector.remove', 'binding.detach'])
})

test('signing in changes how the backend signs in, once', async () => {
  await follow()
  expect(await server.signIn('a', 'https://harborloom.example.com')).toBe('https://docs.example.com/sign-in')
  stored = [sampleConnector('a', { auth: { kind: 'oauth' } })]
  await server.read()
  await server.signIn('a', 'https://harborloom.example.com')
  expect(writes()).toEqual(['connector.update', 'connector.startSignIn', 'connector.startSignIn'])
  backend.answers['connector.startSignIn'] = refused('SERVER_FAILED')
  const signingIn = server.signIn('a', 'https://harborloom.example.com')
  await expect(signingIn).rejects.toThrow('Couldn’t start OAuth sign-in for this connector.')
})
