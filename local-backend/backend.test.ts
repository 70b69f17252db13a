import { once } from 'node:events'
import { mkdir, readFile, writeFile } from 'node:fs/promises'
import { request } from 'node:http'
import { connect } from 'node:http2'
import { join } from 'node:path'
import { expect, test } from 'vitest'
import { readStream } from '#live/read-stream.ts'
import { account } from '#modules/account/contract.ts'
import { channel } from '#modules/channel/contract.ts'
import { server } from '#modules/server/contract.ts'
import { certificate } from './certificate.ts'
import { infrastructureImages } from './endpoints/infrastructure-files.ts'
import { pendingInvites } from './endpoints/invite.ts'
import { notifyPrefs } from './people/notify-prefs.ts'
import { closeStream } from './server/streams.ts'
import { startTestBackend } from './testing/test-backend.ts'

const { url, webUrl, folder, post, signUp, change, fault } = await startTestBackend()
const ann = await signUp('ann')
const bo = await signUp('bo')
const asAnn = { headers: { authorization: `Bearer ${ann.token}`, origin: 'app://app' } }

test('a followed stream brings a change at once, and goes on where it stopped', async () => {
  const ending = new AbortController()
  const stream = `${url}/streams/user/${ann.id}`
  const batches = readStream({ url: stream, offset: '-1', signal: ending.signal, headers: asAnn.headers })
  const first = await batches.next()

  const next = batches.next()
  await ann.call(account, 'setProfile', { id: ann.id, customStatus: 'Reading' })
  const item = { topic: `accounts:${ann.id}`, event: 'profileUpdated', payload: { customStatus: 'Reading' } }
  expect((await next).value).toMatchObject({ items: [item] })
  ending.abort()

  const again = await fetch(`${stream}?offset=${first.value?.offset}`, asAnn)
  expect(await again.json()).toMatchObject([item])
  expect(again.headers.get('access-control-expose-headers')).toContain('stream-next-offset')
})

test('a stream that ends says so, also to who waits for more', async () => {
  const path = `/streams/user/${ann.id}`
  const batches = readStream({
    url: url + path,
    offset: 'now',
    signal: new AbortController().signal,
    headers: asAnn.headers,
  })
  await batches.next()
  const last = batches.next()
  change(({ store }) => closeStream(store, path))
  expect((await last).value).toMatchObject({ items: [] })
  expect((await batches.next()).done).toBe(true)
  change(({ store }) => closeStream(store, path, false))
})

test.each([
  ['another person’s stream', () => `${url}/streams/user/${bo.id}`, 403],
  ['an offset of other data', () => `${url}/streams/user/${ann.id}?offset=abc_000000000001`, 410],
  ['an address that is none', () => `${url}/streams/user/%`, 400],
])('%s is refused', async (_, address, status) => {
  expect((await fetch(address(), asAnn)).status).toBe(status)
  expect((await fetch(`${url}/streams/user/${ann.id}`)).status).toBe(401)
})

test('a fault strikes as often as it says, before or after the work', async () => {
  const rename = (displayName: string) => ann.call(account, 'setProfile', { id: ann.id, displayName })
  const path = '/orpc/account/setProfile'
  fault({ path, status: 429, body: { code: 'RATE_LIMITED', message: 'Slow down: send again in 4 seconds' } })
  await expect(rename('Ann')).rejects.toMatchObject({ code: 'RATE_LIMITED', status: 429 })
  fault({ path, cut: 'after' })
  await expect(rename('Anna')).rejects.toThrow('fetch failed')
  expect(await ann.call(account, 'get', { id: ann.id })).toMatchObject({ displayName: 'Anna' })
  await rename('Ann')
})

test('whoever is signed out while their request arrives is asked to sign in', async () => {
  const { token } = await signUp('cy')
  const headers = { authorization: `Bearer ${token}`, expect: '100-continue' }
  const late = request(`${url}/orpc/server/create`, { method: 'POST', headers })
  late.write('{"name":"Of nobody","clientKey":"k"')
  await once(late, 'continue') // the backend waits for the rest
  await post('/api/auth/sign-out', {}, token)
  const [answer] = await once(late.end('}'), 'response')
  expect(answer.statusCode).toBe(401)
})

test('a list of a million things is read neither for strangers nor for members', async () => {
  const lists = { tracks: Array(1_000_000).fill(0) }
  expect((await post('/api/voice/sfu/sessions/x/tracks/new', lists)).status).toBe(401)
  expect((await post('/api/auth/sign-in/email', lists)).status).toBe(413)
})

test('no page in a browser makes requests fail', async () => {
  const options = { method: 'POST', body: JSON.stringify({ path: '/nowhere', status: 500 }) }
  const headers = { origin: 'https://elsewhere.example' }
  expect((await fetch(`${url}/_test/fault`, { ...options, headers })).status).toBe(403)
  expect((await fetch(`${url}/_test/fault`, options)).status).toBe(200)
})

test('what can’t be stored is refused, and what doesn’t fit its contract costs only its own part', async () => {
  const { id } = await ann.call(server, 'create', { name: 'Company', clientKey: 'c', kind: 'business' })
  const refusals: [string, object][] = [
    ['/api/auth/sign-up/email', { username: 'x', password: 'password', email: `${'x'.repeat(320)}@example.com` }],
    ['/orpc/account/setNotifyPref', { id: ann.id, target: '__proto__', level: 'all' }],
    ['/orpc/server/setEmailDomain', { id, domain: `${'x.'.repeat(130)}com`, on: true }],
  ]
  for (const [path, body] of refusals) expect((await post(path, body, ann.token)).status, path).toBe(400)
  const longest = { id, domain: `${'x.'.repeat(125)}com`, on: true }
  expect((await post('/orpc/server/setEmailDomain', longest, ann.token)).status).toBe(200)
  const anchor = { scopeId: `server:${id}`, botKey: 'b', name: 'B', target: 't', ttlMs: Number.MAX_SAFE_INTEGER }
  expect((await post('/orpc/presence/setAnchor', anchor, ann.token)).status).toBe(200)
  const form = new URLSearchParams({ person: ann.id, app: 'a', back: 'nowhere' })
  expect((await fetch(`${url}/sign-in/discord`, { method: 'POST', body: form })).status).toBe(400)
  expect((await fetch(`${url}//`)).status).toBe(404)

  change(({ store }) => notifyPrefs(store, ann.id).put('bad', { target: '' } as never))
  const started = await fetch(`${url}/api/bootstrap`, asAnn)
  expect(await started.json()).toMatchObject({ profile: { id: ann.id }, servers: [{ id }] })
  change(({ store }) => notifyPrefs(store, ann.id).remove('bad'))
})

test('an uploaded file comes back to who is signed in, and nothing beside it', async () => {
  const name = 'plan & (draft).txt'
  const upload = await fetch(`${url}/api/uploads?name=${encodeURIComponent(name)}`, {
    method: 'POST',
    headers: { ...asAnn.headers, 'content-type': 'text/plain' },
    body: 'Hello',
  })
  const { key } = await upload.json()
  const file = await fetch(`${url}/api/uploads/${encodeURIComponent(`${key}/${name}`)}`, asAnn)
  expect(await file.text()).toBe('Hello')
  expect(file.headers.get('content-disposition')).toBe("attachment; filename*=UTF-8''plan%20%26%20%28draft%29.txt")
  expect((await fetch(`${url}/api/uploads/${key}`)).status).toBe(401)
  expect((await fetch(`${url}/api/uploads/..%2Fdata.jsonl`, asAnn)).status).toBe(404)

  const tooLarge = request(`${url}/api/uploads?name=large`, { method: 'POST', ...asAnn })
  const megabyte = Buffer.alloc(1024 * 1024)
  for (let sent = 0; sent < 26; sent++) tooLarge.write(megabyte)
  const [answer] = await once(tooLarge.end(), 'response')
  expect(answer.statusCode).toBe(413)
})

test('a browser gets the pages over HTTP/2, for the address of any screen, and no other file', async () => {
  for (const name of ['main', 'assets']) await mkdir(join(folder, 'pages', name), { recursive: true })
  await writeFile(join(folder, 'pages/main/index.html'), '<head></head>')
  await writeFile(join(folder, 'pages/assets/main.js'), 'start()')
  const { cert } = await certificate()
  const browser = connect(webUrl, { ca: cert })
  const get = (path: string) =>
    new Promise<string>(resolve => {
      const request = browser.request({ ':path': path }).setEncoding('utf8')
      let text = ''
      request.on('data', chunk => (text += chunk)).on('end', () => resolve(text))
    })
  expect(await get('/web/channels/s1/c1')).toBe('<head><base href="/web/main/"></head>')
  expect(await get('/web/assets/main.js')).toBe('start()')
  expect(await get('/web/..%2Fdata.jsonl')).toContain('NOT_FOUND')
  browser.close()
})

test('a first start finds its invite once', async () => {
  change(({ store }) => pendingInvites(store).put('next', 'AbC_9'))
  const ask = async () => (await post('/invite/pending', {})).json()
  expect([await ask(), await ask()]).toEqual([{ code: 'AbC_9' }, {}])
})

test('a relay key is used by who may work in its project, and its secret is kept nowhere', async () => {
  const { id } = await ann.call(server, 'create', { name: 'Relay club', clientKey: 'relay' })
  const [project] = (await ann.call(channel, 'list', { serverId: id })).items
  const scope = { groupId: project?.id, leaseId: crypto.randomUUID() }
  const key = { groupId: scope.groupId, nodeId: 'turn', keyId: 'a'.repeat(32), expectedFingerprint: 'b'.repeat(64) }
  const ask = async (body: object, { token } = ann) => {
    const answer = await post('/api/infrastructure/turn', body, token)
    return answer.ok ? answer.json() : answer.status
  }
  expect(await ask({ action: 'begin', ...scope, ...key })).toBe(403)
  expect(await ask({ action: 'assign', ...key, secret: 'swordfish' }, bo)).toBe(403)
  expect(await ask({ action: 'assign', ...key, secret: 'swordfish' })).toEqual({ assigned: true })
  expect(await ask({ action: 'begin', ...scope, ...key })).toMatchObject({ leaseId: scope.leaseId })
  expect(await ask({ action: 'current', ...scope }, bo)).toBe(403)
  expect(await ask({ action: 'finish', ...scope })).toEqual({ cleanup: 'expiry-only' })
  expect(await ask({ action: 'current', ...scope })).toBe(403)
  expect(await readFile(join(folder, 'data.jsonl'), 'utf8')).not.toContain('swordfish')
})

test('an infrastructure image is an attachment, or a failure of a kind', async () => {
  const { id } = await ann.call(server, 'create', { name: 'Garden club', clientKey: 'k' })
  const [project] = (await ann.call(channel, 'list', { serverId: id })).items
  const file = join(folder, 'logo.png')
  await writeFile(file, 'image')
  const image = { name: 'logo.png', fingerprint: 'f1', file }
  change(({ store }) => infrastructureImages(store).put(`${project?.id} logo`, image))
  const get = async (imageId: string, expectedFingerprint: string, { token } = ann) => {
    const query = new URLSearchParams({ imageId, expectedFingerprint, groupId: project?.id ?? '' })
    const headers = { authorization: `Bearer ${token}` }
    const answer = await fetch(`${url}/api/infrastructure/files?${query}`, { headers })
    return answer.headers.get('x-infrastructure-transfer-error') ?? answer.headers.get('content-disposition')
  }
  expect(await get('logo', 'f1')).toBe('attachment; filename="logo.png"')
  expect([await get('logo', 'f2'), await get('other', 'f1'), await get('logo', 'f1', bo)]).toEqual([
    'stale',
    'missing',
    'denied',
  ])
})
