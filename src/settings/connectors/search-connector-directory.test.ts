import { afterEach, expect, test, vi } from 'vitest'
import { knownMcpServers } from './known-mcp-servers.ts'
import { fromRegistryServer, searchConnectorDirectory } from './search-connector-directory.ts'

const remote = (url: string, more = {}) => ({ type: 'streamable-http', url, ...more })
const server = (name: string, url: string, more = {}) => ({ name, remotes: [remote(url)], ...more })

const registry = vi.spyOn(globalThis, 'fetch')
afterEach(() => registry.mockReset())
const answer = (servers: readonly unknown[]) =>
  registry.mockResolvedValue(Response.json({ servers: servers.map(item => ({ server: item })) }))

test('without words it lists what we have tried, and asks nobody', async () => {
  const found = await searchConnectorDirectory('  ')
  expect([found.length, found.every(({ reviewed }) => reviewed)]).toEqual([15, true])
  expect(registry).not.toHaveBeenCalled()
})

test('what we know comes first, then what the searched maker made, each address once', async () => {
  const linear = knownMcpServers.find(({ title }) => title === 'Linear')
  answer([
    server('io.github.someone/linear-notes', 'https://notes.example.com/mcp'),
    server('app.linear/linear', 'https://mcp.linear.app/mcp'),
    { title: 'Written in another way' },
    server('app.linear/other', 'https://other.linear.app/mcp'),
  ])
  const found = await searchConnectorDirectory(' Linear ')
  expect(found.map(({ id }) => id)).toEqual([linear?.id, 'app.linear/other', 'io.github.someone/linear-notes'])
  expect(found[0]).toBe(linear)
  expect(registry.mock.calls[0]?.[0]).toMatch(/\/v0\.1\/servers\?search=linear&version=latest&limit=60$/)
})

test('a registry that is down says so', async () => {
  registry.mockImplementation(async () => new Response('', { status: 503 }))
  await expect(searchConnectorDirectory('linear')).rejects.toThrow("The MCP Registry didn't answer (HTTP 503).")
})

test.each([
  ['plain HTTP', [remote('http://a.example.com')], undefined],
  [
    'a later address that is safe',
    [remote('http://a.example.com'), remote('https://b.example.com')],
    'https://b.example.com',
  ],
  ['an address to fill in', [remote('https://{tenant}.example.com')], undefined],
  ['a key that it needs', [remote('https://a.example.com', { headers: [{ isRequired: true }] })], undefined],
  ['the older way', [{ type: 'sse', url: 'https://a.example.com/sse' }], 'https://a.example.com/sse'],
])('a server with %s', (_, remotes, url) => expect(fromRegistryServer({ name: 'a/b', remotes })?.url).toBe(url))

test('a server without a title is called after its name', () => {
  const listing = fromRegistryServer(server('io.github.someone/my_cool-server', 'https://a.example.com'))
  expect(listing?.title).toBe('My Cool Server')
})
