import { createReadStream } from 'node:fs'
import { stat } from 'node:fs/promises'
import * as http from 'node:http'
import * as https from 'node:https'
import { extname } from 'node:path'
import { Readable } from 'node:stream'
import { fileURLToPath, urlToHttpOptions } from 'node:url'
import { strict } from '../strict.ts'
import { handled } from './protocol.ts'

/** Node's own: the application may put `net.fetch` in its place. */
const { fetch } = globalThis

export const net = strict('net', {
  isOnline: () => true,

  /** The web's `fetch`, also for files and for the application's own schemes. */
  fetch: async (input: string | Request, init?: RequestInit): Promise<Response> => {
    const request = new Request(input, init)
    if (request.url.startsWith('file:')) return readFile(request)
    return (await handled(request)) ?? fetch(request)
  },

  /** Node's own request has the same members. It doesn't follow redirects. */
  request(options: string | Electron.ClientRequestConstructorOptions): http.ClientRequest {
    const { url, ...rest } = typeof options === 'string' ? { url: options } : options
    const target = url ? { ...urlToHttpOptions(new URL(url)), ...rest } : rest
    return (target.protocol === 'https:' ? https : http).request(target as http.RequestOptions)
  },
})

async function readFile(request: Request): Promise<Response> {
  const path = fileURLToPath(request.url)
  const info = await stat(path).catch(() => undefined)
  if (!info?.isFile()) throw new Error('net::ERR_FILE_NOT_FOUND')

  const { size } = info
  const headers = { 'content-type': TYPES[extname(path)] ?? 'application/octet-stream', 'accept-ranges': 'bytes' }
  const [, first = '', last = ''] = /^bytes=(\d*)-(\d*)$/.exec(request.headers.get('range') ?? '') ?? []
  const start = first ? Number(first) : Math.max(0, size - Number(last || size))
  const end = first && last ? Math.min(Number(last), size - 1) : size - 1
  const isPart = Boolean(first || last)
  if (isPart && (start > end || start >= size)) {
    return new Response(null, { status: 416, headers: { 'content-range': `bytes */${size}` } })
  }

  const body = size === 0 ? null : (Readable.toWeb(createReadStream(path, { start, end })) as ReadableStream)
  const length = { 'content-length': String(end - start + 1) }
  if (!isPart) return new Response(body, { headers: { ...headers, ...length } })
  const range = { 'content-range': `bytes ${start}-${end}/${size}` }
  return new Response(body, { status: 206, headers: { ...headers, ...length, ...range } })
}

/** What pages are made of: a browser refuses scripts and styles of another type. */
const TYPES: Record<string, string> = {
  '.html': 'text/html',
  '.js': 'text/javascript',
  '.mjs': 'text/javascript',
  '.css': 'text/css',
  '.json': 'application/json',
  '.svg': 'image/svg+xml',
  '.png': 'image/png',
  '.jpg': 'image/jpeg',
  '.webp': 'image/webp',
  '.ico': 'image/x-icon',
  '.woff2': 'font/woff2',
  '.wasm': 'application/wasm',
  '.mp3': 'audio/mpeg',
  '.ogg': 'audio/ogg',
  '.wav': 'audio/wav',
  '.mp4': 'video/mp4',
  '.webm': 'video/webm',
}
