import { generateKeyPairSync } from 'node:crypto'
import { once } from 'node:events'
import { mkdtempSync, readFileSync, rmSync } from 'node:fs'
import { createServer } from 'node:http'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { afterAll } from 'vitest'
import { releasePages, type PageFiles } from '../../../tools/release-pages.ts'
import type { UpdateChannel } from '../../updates/update-notice.ts'
import type { RendererManifest } from '../manifest.ts'

/** Two contents in three files. */
export const PAGES: PageFiles = { 'main/index.html': '<p>new', 'main/app.js': 'run()', 'copy.js': 'run()' }

/** Publishes page bundles, signed with a key of this test file's own. */
export async function startPublisher() {
  const root = mkdtempSync(join(tmpdir(), 'publisher-'))
  const releases = join(root, 'releases')
  const server = createServer(({ url = '' }, answer) => {
    try {
      answer.end(readFileSync(join(root, url)))
    } catch {
      answer.writeHead(404).end()
    }
  }).listen(0, '127.0.0.1')
  await once(server, 'listening')
  afterAll(() => {
    server.close()
    rmSync(root, { recursive: true })
  })
  const address = server.address()
  const { privateKey, publicKey } = generateKeyPairSync('ed25519')

  return {
    url: `http://127.0.0.1:${typeof address === 'object' ? address?.port : ''}`,
    publicKeyPem: publicKey.export({ type: 'spki', format: 'pem' }).toString(),
    blobs: join(releases, 'renderer/blobs'),
    release: (files = PAGES, changes: Partial<RendererManifest> = {}, channel: UpdateChannel = 'release') =>
      releasePages(releases, channel, files, privateKey, changes),
    withdraw: () => rmSync(releases, { recursive: true, force: true }),
  }
}
