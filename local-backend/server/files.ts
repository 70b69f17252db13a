import { readFile } from 'node:fs/promises'
import { extname, join, normalize, sep } from 'node:path'
import { Refusal, type Answer, type Ask } from './endpoint.ts'

const TYPES: Readonly<Record<string, string>> = {
  '.css': 'text/css; charset=utf-8',
  '.html': 'text/html; charset=utf-8',
  '.js': 'text/javascript; charset=utf-8',
  '.json': 'application/json',
  '.mjs': 'text/javascript; charset=utf-8',
  '.mp3': 'audio/mpeg',
  '.png': 'image/png',
  '.svg': 'image/svg+xml',
  '.wasm': 'application/wasm',
  '.webp': 'image/webp',
  '.woff2': 'font/woff2',
}

/** A file of a folder, and of nothing outside it. */
export async function fileOf(folder: string, path: string): Promise<Answer> {
  const file = normalize(join(folder, decodeURIComponent(path)))
  const inside = file.startsWith(normalize(folder + sep))
  const body = inside ? await readFile(file).catch(() => undefined) : undefined
  if (!body) throw new Refusal(404, 'NOT_FOUND', 'No such file')
  return { headers: { 'content-type': TYPES[extname(file)] ?? 'application/octet-stream' }, body }
}

type Shown = { readonly name: string; readonly type: string; readonly inline?: boolean }

/** A file that somebody added, whole or the part that a player asks for. It never runs as a page of the backend. */
export function fileAnswer({ headers: asked }: Ask, bytes: Buffer, { name, type, inline = false }: Shown): Answer {
  const headers = {
    'accept-ranges': 'bytes',
    'content-type': type,
    'content-disposition': `${inline ? 'inline' : 'attachment'}; ${fileName(name)}`,
    'content-security-policy': inline ? 'sandbox allow-scripts' : 'sandbox',
    'x-content-type-options': 'nosniff',
  }
  const [, from, to] = /^bytes=(\d*)-(\d*)$/.exec(asked.range ?? '') ?? []
  if (!from && !to) return { headers, body: bytes }
  const start = from ? Number(from) : Math.max(0, bytes.length - Number(to))
  const end = Math.min(from && to ? Number(to) : Infinity, bytes.length - 1)
  if (start > end) return { status: 416, headers: { 'content-range': `bytes */${bytes.length}` } }
  const range = { 'content-range': `bytes ${start}-${end}/${bytes.length}` }
  return { status: 206, headers: { ...headers, ...range }, body: bytes.subarray(start, end + 1) }
}

/** The name of a file for the header `content-disposition`, whatever characters it has. */
export const fileName = (name: string) =>
  `filename*=UTF-8''${encodeURIComponent(name).replace(/['()*]/g, mark => `%${mark.charCodeAt(0).toString(16)}`)}`
