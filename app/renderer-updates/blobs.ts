import { createHash } from 'node:crypto'
import { createReadStream } from 'node:fs'
import { readdir, rm, stat } from 'node:fs/promises'
import { join } from 'node:path'
import { atOnce } from './at-once.ts'
import type { RendererFile, RendererManifest } from './manifest.ts'

/** Reading more files at a time isn't faster, and the system limits how many may be open. */
const CHECKS_AT_ONCE = 32

/** The files of a bundle that the folder lacks or has spoilt, each content once. */
export async function findMissingBlobs(folder: string, { files }: RendererManifest): Promise<RendererFile[]> {
  const distinct = new Map(Object.values(files).map(file => [file.sha512, file]))
  const missing: RendererFile[] = []
  await atOnce(CHECKS_AT_ONCE, distinct.values(), async file => {
    if (!(await hasValidBlob(folder, file))) missing.push(file)
  })
  return missing
}

/** Removes the files that none of the bundles lists. */
export async function pruneBlobs(folder: string, bundles: readonly RendererManifest[]): Promise<void> {
  const listed = new Set(bundles.flatMap(({ files }) => Object.values(files).map(file => file.sha512)))
  const names = await readdir(folder).catch(() => []) // nothing was ever downloaded
  const unused = names.filter(name => !listed.has(name))
  await Promise.all(unused.map(name => rm(join(folder, name), { force: true }).catch(() => {}))) // the next pruning tries again
}

async function hasValidBlob(folder: string, { sha512, size }: RendererFile): Promise<boolean> {
  const file = join(folder, sha512)
  try {
    const info = await stat(file)
    if (!info.isFile() || info.size !== size) return false
    const hash = createHash('sha512')
    for await (const chunk of createReadStream(file)) hash.update(chunk)
    return hash.digest('hex') === sha512
  } catch {
    return false
  }
}
