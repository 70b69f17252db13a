import { createHash } from 'node:crypto'
import { mkdir } from 'node:fs/promises'
import { join } from 'node:path'
import { atOnce } from './at-once.ts'
import { rendererManifestSchema, type RendererFile, type RendererManifest } from './manifest.ts'
import { writeAtomic } from './write-atomic.ts'

const DOWNLOADS_AT_ONCE = 6

export type ReleaseSource = { readonly baseUrl: string; readonly fetchImpl: typeof fetch }

/** What is published on the channel, not yet verified; nothing when it has no bundle. */
export async function fetchManifest(
  { baseUrl, fetchImpl }: ReleaseSource,
  channel: string,
): Promise<RendererManifest | undefined> {
  const answer = await fetchImpl(`${baseUrl}/releases/renderer/${channel}.json`, { cache: 'no-store' })
  if (answer.status === 404) return undefined
  if (!answer.ok) throw new Error(`Renderer manifest request failed: ${answer.status}`)
  return rendererManifestSchema.parse(await answer.json())
}

/** Files that came before a failure stay. */
export async function downloadMissingBlobs(
  source: ReleaseSource,
  folder: string,
  missing: readonly RendererFile[],
  onProgress: (percent: number) => void,
): Promise<void> {
  await mkdir(folder, { recursive: true })
  let done = 0
  await atOnce(DOWNLOADS_AT_ONCE, missing, async file => {
    await writeAtomic(join(folder, file.sha512), await fetchBlob(source, file))
    done += 1
    onProgress(Math.round((done / missing.length) * 100))
  })
}

async function fetchBlob({ baseUrl, fetchImpl }: ReleaseSource, { sha512, size }: RendererFile): Promise<Uint8Array> {
  const name = `Renderer blob ${sha512.slice(0, 12)}`
  const answer = await fetchImpl(`${baseUrl}/releases/renderer/blobs/${sha512}`)
  if (!answer.ok) throw new Error(`${name} failed: ${answer.status}`)
  const bytes = new Uint8Array(await answer.arrayBuffer())
  if (bytes.length !== size) throw new Error(`${name} size mismatch`)
  if (createHash('sha512').update(bytes).digest('hex') !== sha512) throw new Error(`${name} checksum mismatch`)
  return bytes
}
