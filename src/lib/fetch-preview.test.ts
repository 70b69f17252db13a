import { createServer, type RequestListener } from 'node:http'
import { once } from 'node:events'
import type { AddressInfo } from 'node:net'
import { expect, onTestFinished, test } from 'vitest'
import { mayBeWebPage } from './file-kinds.ts'
import { fetchPreviewBytes, fetchPreviewText, textPreviewMaxBytes } from './fetch-preview.ts'

const { signal } = new AbortController()

async function serve(answer: RequestListener) {
  const server = createServer(answer).listen(0, '127.0.0.1')
  await once(server, 'listening')
  onTestFinished(() => {
    server.closeAllConnections()
    server.close()
  })
  return `http://127.0.0.1:${(server.address() as AddressInfo).port}/file`
}

test('a text without an end is read up to the limit', async () => {
  let closed = false
  const url = await serve((_, response) => {
    const write = () => {
      while (!response.destroyed && response.write('ä'.repeat(50_000)));
    }
    response.on('drain', write).on('close', () => (closed = true))
    response.write('x') // so that the limit falls into a character
    write()
  })
  const { text, truncated } = await fetchPreviewText(url, signal)
  expect([text.length, text.at(-1), truncated]).toEqual([textPreviewMaxBytes / 2, 'ä', true])
  await expect.poll(() => closed).toBe(true)
})

test('a short text is whole, whatever its bytes', async () => {
  const url = await serve((_, response) => response.end(Buffer.from([104, 105, 255])))
  expect(await fetchPreviewText(url, signal)).toEqual({ text: 'hi\uFFFD', truncated: false })
})

test('a file above the limit is refused, before its body when its size is known', async () => {
  const claimed = await serve((_, response) => response.writeHead(200, { 'content-length': 5 * 1024 ** 3 }).write('x'))
  await expect(fetchPreviewBytes(claimed, signal)).rejects.toThrow(
    'This file is 5.0 GB, which is too large to preview. Download it instead.',
  )
  const measured = await serve((_, response) => void response.write('12', () => response.end('345')))
  expect((await fetchPreviewBytes(measured, signal, 5)).byteLength).toBe(5)
  await expect(fetchPreviewBytes(measured, signal, 4)).rejects.toThrow('This file is 5 B')
  const gone = await serve((_, response) => response.writeHead(404).end())
  await expect(fetchPreviewBytes(gone, signal)).rejects.toThrow('Couldn’t load this file (404).')
})

test('a gateway’s web page is no file, unless that may be a page itself', async () => {
  const url = await serve((_, response) => response.writeHead(200, { 'content-type': 'text/html' }).end('<h1>Sign in'))
  await expect(fetchPreviewBytes(url, signal)).rejects.toThrow('a web page in place of this file')
  const preview = (name: string, type?: string) => fetchPreviewText(url, signal, mayBeWebPage(name, type))
  await expect(preview('notes.md', 'text/markdown')).rejects.toThrow('a web page in place of this file')
  for (const [name, type] of [['index.html'], ['Landing page'], ['plan.v2', 'text/html']] as const)
    expect((await preview(name, type)).text).toBe('<h1>Sign in')
})
