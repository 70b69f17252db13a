import { expect, it } from 'vitest'
import { createModuleClient, type ModuleClientOptions } from './module-client.ts'

type Sent = { url: string; headers: Record<string, string>; body: unknown }

/** Calls once and gives what was sent, with the backend answering as told. */
async function send(options: Partial<ModuleClientOptions>, input?: unknown): Promise<Sent | undefined> {
  let sent: Sent | undefined
  const client = createModuleClient({
    baseUrl: '',
    fetch: async (url, { headers, body }) => {
      sent = { url, headers: Object.fromEntries(new Headers(headers)), body }
      return Response.json(null)
    },
    ...options,
  })
  expect(await client.call('message.send', input)).toBeNull()
  return sent
}

const answering = (body: string | null, status: number) =>
  createModuleClient({ baseUrl: '', fetch: async () => new Response(body, { status }) }).call('message.send')

it.each<[Partial<ModuleClientOptions>, unknown, Partial<Sent>]>([
  [{}, undefined, { url: '/orpc/message/send', headers: { 'content-type': 'application/json' }, body: '{}' }],
  [{ baseUrl: 'https://b.test/' }, null, { url: 'https://b.test/orpc/message/send', body: '{}' }],
  [{ baseUrl: 'https://b.test', rpcBasePath: '' }, [1], { url: 'https://b.test/message/send', body: '[1]' }],
  [
    { token: () => 't1', headers: { Authorization: 'Basic x', 'Content-Type': 'text/plain', 'X-Device': 'd' } },
    { a: 1 },
    { headers: { authorization: 'Bearer t1', 'content-type': 'application/json', 'x-device': 'd' }, body: '{"a":1}' },
  ],
  [
    { token: () => '', headers: { Authorization: 'Basic x' } },
    {},
    { headers: { authorization: 'Basic x', 'content-type': 'application/json' } },
  ],
])('sends %j with the input %j', async (options, input, sent) => {
  expect(await send(options, input)).toMatchObject(sent)
})

const issues = [
  { message: 'Too short', path: ['items', 0, 'name'] },
  { message: 'Missing', path: 'id' },
]

it.each<[number, string | null, object]>([
  [204, null, { code: 'INTERNAL', message: "HTTP 204: the answer wasn't valid JSON" }],
  [200, '<html>', { code: 'INTERNAL', message: "HTTP 200: the answer wasn't valid JSON" }],
  [404, '{"code":"NOT_FOUND","message":"No such place"}', { code: 'NOT_FOUND', message: 'No such place' }],
  [409, '{"code":"TAKEN","more":1}', { code: 'TAKEN', message: 'HTTP 409', issues: undefined }],
  [400, '{"code":7,"message":"No"}', { code: 'INTERNAL', message: 'HTTP 400' }],
  [502, 'Bad gateway', { code: 'INTERNAL', message: 'HTTP 502' }],
  [
    400,
    JSON.stringify({ code: 'INVALID_INPUT', data: { issues } }),
    {
      code: 'INVALID_INPUT',
      issues: [
        { message: 'Too short', path: 'items.0.name' },
        { message: 'Missing', path: 'id' },
      ],
    },
  ],
])('refuses the answer %i %s', async (status, body, error) => {
  await expect(answering(body, status)).rejects.toMatchObject({ name: 'RpcError', status, ...error })
})

it('passes on the failure of a request whose answer never came, or broke off', async () => {
  const lost = new TypeError('network error')
  const broken = new ReadableStream({ start: stream => stream.error(lost) })
  for (const fetch of [() => Promise.reject(lost), async () => new Response(broken)]) {
    await expect(createModuleClient({ baseUrl: '', fetch }).call('message.send')).rejects.toBe(lost)
  }
})
