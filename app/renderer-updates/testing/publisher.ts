import { generateKeyPairSync } from 'node:crypto'
import { mkdtempSync, rmSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { afterAll } from 'vitest'
import { startBackend } from '../../../local-backend/backend.ts'
import { releasePages, type PageFiles } from '../../../tools/release-pages.ts'
import type { UpdateChannel } from '../../updates/update-notice.ts'
import type { RendererManifest } from '../manifest.ts'

/** Two contents in three files. */
export const PAGES: PageFiles = { 'main/index.html': '<p>new', 'main/app.js': 'run()', 'copy.js': 'run()' }

/** A backend that publishes page bundles, signed with a key of this test file's own. */
export async function startPublisher() {
  const root = mkdtempSync(join(tmpdir(), 'publisher-'))
  const releases = join(root, 'releases')
  const backend = await startBackend({ file: join(root, 'data.jsonl'), releases })
  afterAll(async () => {
    await backend.stop()
    rmSync(root, { recursive: true })
  })
  const { privateKey, publicKey } = generateKeyPairSync('ed25519')

  return {
    url: backend.url,
    fault: backend.fault,
    publicKeyPem: publicKey.export({ type: 'spki', format: 'pem' }).toString(),
    blobs: join(releases, 'renderer/blobs'),
    release: (files = PAGES, changes: Partial<RendererManifest> = {}, channel: UpdateChannel = 'release') =>
      releasePages(releases, channel, files, privateKey, changes),
    withdraw: () => rmSync(releases, { recursive: true, force: true }),
  }
}
