import { mkdirSync, mkdtempSync, rmSync, writeFileSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { afterAll, beforeAll, expect, test } from 'vitest'
import { servePages } from './page-files.ts'

const root = mkdtempSync(join(tmpdir(), 'pages-'))
const folder = join(root, 'pages')
beforeAll(() => {
  mkdirSync(join(folder, 'main'), { recursive: true })
  writeFileSync(join(folder, 'main/index.html'), 'shipped')
  writeFileSync(join(folder, 'main/chunk.js'), 'shipped')
  mkdirSync(join(folder, 'assets'))
  writeFileSync(join(folder, 'assets/screen-Bx1.js'), 'shipped')
  writeFileSync(join(root, 'secret'), 'secret')
  writeFileSync(join(root, 'blob'), 'applied')
})
afterAll(() => rmSync(root, { recursive: true }))

const serve = servePages({
  folder,
  csp: "default-src 'self'",
  resolveRendererFile: async path =>
    path === '/main/chunk.js' ? { filePath: join(root, 'blob'), contentType: 'text/javascript' } : undefined,
  otherHosts: { preview: { html: 'a frame', csp: 'default-src *' } },
})
const ask = async (path: string, headers = {}, host = 'app') => {
  const answer = await serve(new Request(`app://${host}${path}`, { headers }))
  return { status: answer.status, body: await answer.text(), headers: Object.fromEntries(answer.headers) }
}

test('files come from the applied bundle, else from the shipped pages', async () => {
  const policy = { 'content-security-policy': "default-src 'self'" }
  expect(await ask('/main/index.html?query')).toMatchObject({
    status: 200,
    body: 'shipped',
    headers: { ...policy, 'content-type': 'text/html; charset=utf-8' },
  })
  expect(await ask('/main/chunk.js')).toMatchObject({
    body: 'applied',
    headers: { ...policy, 'content-type': 'text/javascript' },
  })
  expect(await ask('/main/index.html', { range: 'bytes=1-3' })).toMatchObject({ status: 206, body: 'hip' })
})

test('the browser keeps what a new name replaces, and asks for the rest anew', async () => {
  expect((await ask('/assets/screen-Bx1.js')).headers['cache-control']).toContain('immutable')
  expect((await ask('/main/index.html')).headers['cache-control']).toBe('no-cache')
})

test.each(['/..%2Fsecret', '/main/..%2f..%2fsecret', '/%2E%2E%2Fpages-other', '/missing.js', '/'])(
  '%s isn’t found',
  async path => {
    expect(await ask(path)).toMatchObject({ status: 404, body: 'Not found' })
  },
)

test('another host has a document and a policy of its own', async () => {
  const headers = { 'content-security-policy': 'default-src *' }
  expect(await ask('/main/index.html', {}, 'preview')).toMatchObject({ status: 200, body: 'a frame', headers })
})
