import { createHash, createPrivateKey, createPublicKey, generateKeyPairSync, sign, type KeyObject } from 'node:crypto'
import { existsSync, mkdirSync, readdirSync, readFileSync, writeFileSync } from 'node:fs'
import { join, relative, sep } from 'node:path'
import { pathToFileURL } from 'node:url'
import { canonicalManifestPayload, SHELL_API, type RendererManifest } from '../app/renderer-updates/manifest.ts'

const PAGES = 'dist/renderer'
const RELEASES = '.local/releases'
const KEY = '.local/release-key.pem'

export type PageFiles = Readonly<Record<string, string | Uint8Array>>

/** Says in the build which pages it ships, so that the same pages are no update. */
export function writeRendererMeta(): void {
  const { id, shellApi, builtAt } = manifestOf(readPages())
  writeFileSync(join(PAGES, '../renderer-meta.json'), JSON.stringify({ id, shellApi, builtAt }))
}

/** Publishes pages in a folder that the local backend serves as its releases. */
export function releasePages(
  releases: string,
  channel: string,
  files: PageFiles,
  key: KeyObject,
  changes: Partial<RendererManifest> = {},
): RendererManifest {
  const manifest = { ...manifestOf(files), ...changes }
  const sig = sign(null, Buffer.from(canonicalManifestPayload(manifest)), key).toString('base64url')
  const signed: RendererManifest = { ...manifest, signature: { alg: 'ed25519', kid: 'k1', sig } }

  const blobs = join(releases, 'renderer/blobs')
  mkdirSync(blobs, { recursive: true })
  for (const content of Object.values(files)) writeFileSync(join(blobs, digest(content)), content)
  writeFileSync(join(releases, `renderer/${channel}.json`), JSON.stringify(signed))
  return signed
}

function manifestOf(files: PageFiles): RendererManifest {
  const entries = Object.entries(files).map(([path, content]) => {
    const file = { sha512: digest(content), size: Buffer.byteLength(content) }
    return [path, file] as const
  })
  return {
    id: digest(JSON.stringify(entries)).slice(0, 8),
    shellApi: SHELL_API,
    builtAt: new Date().toISOString(),
    files: Object.fromEntries(entries),
  }
}

const digest = (content: string | Uint8Array) => createHash('sha512').update(content).digest('hex')

function readPages(): PageFiles {
  const files = readdirSync(PAGES, { recursive: true, withFileTypes: true }).filter(entry => entry.isFile())
  const paths = files.map(file => join(file.parentPath, file.name)).toSorted()
  return Object.fromEntries(paths.map(path => [relative(PAGES, path).split(sep).join('/'), readFileSync(path)]))
}

/** The publisher's key of this machine, made once. */
function ownKey(): KeyObject {
  if (!existsSync(KEY)) {
    const { privateKey } = generateKeyPairSync('ed25519')
    mkdirSync('.local', { recursive: true })
    writeFileSync(KEY, privateKey.export({ type: 'pkcs8', format: 'pem' }), { mode: 0o600 })
  }
  return createPrivateKey(readFileSync(KEY))
}

if (import.meta.url === pathToFileURL(process.argv[1] ?? '').href) {
  const channel = process.argv[2] ?? 'release'
  const key = ownKey()
  const { id } = releasePages(RELEASES, channel, readPages(), key)
  const pem = createPublicKey(key).export({ type: 'spki', format: 'pem' }).toString().trim()
  console.log(`The local backend now offers the pages ${id} on the channel "${channel}".
An application takes them when it is started with

QUORVEX_ENABLE_RENDERER_OTA=1 QUORVEX_RENDERER_PUBLIC_KEY='${pem}'`)
}
