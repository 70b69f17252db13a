import { expect, test } from 'vitest'
import { connector } from '#modules/connector/contract.ts'
import { server } from '#modules/server/contract.ts'
import { startTestBackend } from '../testing/test-backend.ts'

const { signUp, letIn, url: backend } = await startTestBackend()
const [ann, bo] = [await signUp('ann'), await signUp('bo')]
const { id: serverId } = await ann.call(server, 'create', { name: 'Garden club', clientKey: 'k' })
letIn(serverId, bo)
const placeId = `server:${serverId}`
const url = 'https://docs.example.com/mcp'
const add = (name: string, more = {}) => ann.call(connector, 'create', { placeId, name, url, ...more })

test('a connector tells how it fared, and never its key', async () => {
  const open = await add('docs')
  expect(open).toMatchObject({ status: 'connected', protocol: 'mcp', auth: { kind: 'none' }, tools: [{}, {}] })
  expect(await add('lost', { url: 'https://down.example.com' })).toMatchObject({ status: 'failing', tools: [] })
  const locked = await add('locked', { auth: { kind: 'apiKey' } })
  expect(locked).toMatchObject({ status: 'needsSignIn', auth: { header: 'X-API-Key' } })
  const unlocked = await ann.call(connector, 'update', { id: locked.id, token: 'secret' })
  expect(unlocked.status).toBe('connected')
  expect(JSON.stringify(unlocked)).not.toContain('secret')
  await expect(add('message')).rejects.toMatchObject({ code: 'NAME_TAKEN' })
  await expect(bo.call(connector, 'refresh', { id: open.id })).rejects.toMatchObject({ status: 403 })

  await ann.call(connector, 'remove', { id: open.id })
  await expect(ann.call(connector, 'refresh', { id: open.id })).rejects.toMatchObject({ code: 'REMOVED' })
  const list = await bo.call(connector, 'listForPlace', { placeId })
  expect(list.map(({ name, status }) => [name, status])).toEqual([
    ['locked', 'connected'],
    ['lost', 'failing'],
    ['docs', 'removed'],
  ])
})

test('a person signs in on the tool’s own page', async () => {
  const { id } = await add('tracker', { auth: { kind: 'oauth' } })
  const page = await ann.call(connector, 'startSignIn', { id, redirect: `${backend}/connectors/callback` })
  expect((await fetch(page.url, { method: 'POST' })).ok).toBe(true)
  expect(await ann.call(connector, 'get', { id })).toMatchObject({ status: 'connected', tools: [{}, {}] })
  const move = (to: string) => ann.call(connector, 'update', { id, url: to })
  expect(await move(`${url}/v2`)).toMatchObject({ status: 'connected' })
  expect(await move('https://elsewhere.example.com')).toMatchObject({ status: 'needsSignIn' })
})

test('an agent is asked for its card, unless it lives on a private machine', async () => {
  const discover = (host: string) => ann.call(connector, 'discoverAgent', { placeId, url: `http://${host}` })
  expect(await discover('agent.example.com')).toMatchObject({ name: 'agent.example.com' })
  for (const host of ['localhost:1', '127.0.0.1', '[::1]', '10.0.0.1', '172.20.0.1']) {
    await expect(discover(host)).rejects.toMatchObject({ code: 'SSRF_BLOCKED' })
  }
  const { id } = await add('helper', { protocol: 'a2a' })
  const { taskId = '' } = await ann.call(connector, 'delegateTask', { id, text: 'Find paper' })
  expect(await ann.call(connector, 'getTask', { id, taskId })).toMatchObject({ state: 'completed' })
  await expect(ann.call(connector, 'call', { id, tool: 'search' })).rejects.toMatchObject({ code: 'NOT_MCP' })
})
