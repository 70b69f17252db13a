import { readFile } from 'node:fs/promises'
import { extname, join, normalize, sep } from 'node:path'
import { Refusal, type Answer } from './endpoint.ts'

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
