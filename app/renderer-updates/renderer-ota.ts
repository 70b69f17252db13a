import { join } from 'node:path'
import { createQueue } from '#src/lib/in-turn.ts'
import { mimeTypeForPath } from '../runtime/mime-types.ts'
import type { RendererFile } from '../runtime/page-files.ts'
import type { UpdateChannel } from '../updates/update-notice.ts'
import { findMissingBlobs, pruneBlobs } from './blobs.ts'
import { normalizeRendererPath } from './bundle-path.ts'
import { downloadMissingBlobs, fetchManifest, type ReleaseSource } from './downloads.ts'
import { SHELL_API, type RendererManifest } from './manifest.ts'
import type { PinnedKeys } from './pinned-keys.ts'
import { storedBundle, type ActiveState } from './stored-bundle.ts'

const PROBATION_MS = 15_000
const BAD_IDS_KEPT = 20

export type RendererOtaOptions = {
  readonly storageDir: string
  readonly baseUrl: string
  readonly channel: UpdateChannel
  /** The shipped pages, which an older bundle never replaces. */
  readonly bundledId?: string
  readonly bundledBuiltAt?: string
  /** The version of the main process's interface that this application offers to its pages. */
  readonly shellApiVersion?: number
  /** A bundle that crashes this soon after it was applied is rolled back. */
  readonly probationMs?: number
  readonly now?: () => number
  readonly fetchImpl?: typeof fetch
  /** Without one no bundle is accepted. */
  readonly publicKeys?: PinnedKeys
}

export type RendererCheck =
  | { readonly status: 'none' }
  | { readonly status: 'incompatible'; readonly id: string; readonly shellApi: number }
  | { readonly status: 'blacklisted' | 'up-to-date'; readonly id: string }
  | { readonly status: 'ready'; readonly id: string; readonly downloadedFiles: number }

type Applied = { readonly applied: true; readonly id: string } | { readonly applied: false }
type RolledBack = { readonly rolledBack: true; readonly badId: string } | { readonly rolledBack: false }

/** Downloads newer bundles of the application's pages, and serves the one that the person applied. */
export class RendererOta {
  readonly #options: ReturnType<typeof withDefaults>
  readonly #source: ReleaseSource
  readonly #blobs: string
  readonly #stored: ReturnType<typeof storedBundle>
  readonly #loaded: Promise<void>
  readonly #changes = createQueue()
  #channel: UpdateChannel
  #active: ActiveState | undefined
  #staged: ActiveState | undefined
  #badIds: readonly string[] = []
  #probationUntil = 0

  constructor(options: RendererOtaOptions) {
    this.#options = withDefaults(options)
    this.#source = { baseUrl: options.baseUrl.replace(/\/$/, ''), fetchImpl: options.fetchImpl ?? fetch }
    this.#blobs = join(options.storageDir, 'blobs')
    this.#stored = storedBundle(options.storageDir)
    this.#channel = options.channel
    this.#loaded = this.#load().catch((error: unknown) => {
      // The pages wait for this: they must get the shipped files.
      console.error('[harborloom] The stored renderer bundle can’t be used', error)
    })
  }

  /** Done when it is known which bundle is active. */
  ready(): Promise<void> {
    return this.#loaded
  }

  get activeId(): string | undefined {
    return this.#active?.manifest.id
  }

  get stagedId(): string | undefined {
    return this.#staged?.manifest.id
  }

  get currentChannel(): UpdateChannel {
    return this.#channel
  }

  get inProbation(): boolean {
    return this.#active !== undefined && this.#options.now() < this.#probationUntil
  }

  /** The active bundle's file for a request; nothing leaves it to the shipped pages. */
  resolveFile(pathname: string): RendererFile | undefined {
    const path = normalizeRendererPath(pathname)
    const files = this.#active?.manifest.files
    if (!path || !files || !Object.hasOwn(files, path)) return undefined
    const file = files[path]
    return file && { filePath: join(this.#blobs, file.sha512), contentType: mimeTypeForPath(path) }
  }

  /** Downloads what a newer bundle needs. Throws when the backend can't be reached or its answer can't be trusted. */
  async checkForUpdate(onProgress: (percent: number) => void = () => {}): Promise<RendererCheck> {
    await this.ready()
    const channel = this.#channel
    const manifest = await fetchManifest(this.#source, channel)
    if (!manifest) return { status: 'none' }
    const { id } = manifest
    if (!(await this.#isTrusted(manifest))) {
      throw new Error(`Renderer manifest ${id} signature verification failed`)
    }
    const known = this.#judge(channel, manifest)
    if (known) return known

    for (const path of Object.keys(manifest.files)) {
      if (!normalizeRendererPath(path)) throw new Error(`Invalid renderer manifest path: ${path}`)
    }
    const missing = await findMissingBlobs(this.#blobs, manifest)
    await downloadMissingBlobs(this.#source, this.#blobs, missing, onProgress)
    if (this.#channel !== channel) return { status: 'none' }
    this.#staged = { channel, manifest }
    return { status: 'ready', id, downloadedFiles: missing.length }
  }

  /** From the next load on, the pages come from the bundle that the last check made ready. */
  applyStaged(): Promise<Applied> {
    return this.#inTurn(async () => {
      const staged = this.#staged
      if (!staged) return { applied: false }
      if (!(await this.#isIntact(staged.manifest))) {
        this.#staged = undefined
        return { applied: false }
      }
      await this.#stored.writeActive(staged)
      this.#active = staged
      this.#staged = undefined
      this.#startProbation()
      await this.pruneBlobs()
      return { applied: true, id: staged.manifest.id }
    })
  }

  /** The active bundle has proved itself; no crash rolls it back any more. */
  async markHealthy(): Promise<void> {
    await this.ready()
    const shown = this.#active
    await this.#inTurn(async () => {
      // A bundle that has taken its place meanwhile has shown nothing yet.
      if (!shown || shown !== this.#active) return
      this.#probationUntil = 0
      if (shown.healthy) return
      this.#active = { ...shown, healthy: true }
      await this.#stored.writeActive(this.#active)
    })
  }

  /** Goes back to the shipped pages for good when the active bundle is still on probation. */
  async reportCrash(): Promise<RolledBack> {
    await this.ready()
    const badId = this.activeId
    if (!badId || !this.inProbation) return { rolledBack: false }
    // Before any work on files: the page is being loaded again.
    this.#active = undefined
    this.#badIds = [...this.#badIds, badId].slice(-BAD_IDS_KEPT)
    await this.#inTurn(async () => {
      try {
        await this.#stored.writeBadIds(this.#badIds)
      } finally {
        // Also when the disk is full, else the bundle would crash again after the next start.
        await this.#stored.writeActive(this.#active)
      }
      await this.pruneBlobs()
    })
    return { rolledBack: true, badId }
  }

  /** Bundles belong to their channel: the other channel's ones go. */
  setChannel(next: UpdateChannel): Promise<{ readonly shouldReload: boolean }> {
    return this.#inTurn(async () => {
      if (next === this.#channel) return { shouldReload: false }
      this.#channel = next
      this.#staged = undefined
      if (!this.#active) return { shouldReload: false }
      this.#active = undefined
      await this.#stored.writeActive(undefined)
      await this.pruneBlobs()
      return { shouldReload: true }
    })
  }

  pruneBlobs(): Promise<void> {
    return pruneBlobs(
      this.#blobs,
      [this.#active, this.#staged].flatMap(bundle => bundle?.manifest ?? []),
    )
  }

  async #load() {
    this.#badIds = await this.#stored.readBadIds()
    const stored = await this.#stored.readActive()
    if (!stored) return
    const { channel, manifest, healthy } = stored
    const isWanted =
      channel === this.#channel &&
      manifest.shellApi === this.#options.shellApiVersion &&
      !this.#badIds.includes(manifest.id) &&
      !this.#isOutdated(manifest)
    if (!isWanted || !(await this.#isIntact(manifest))) return this.#stored.writeActive(undefined)
    this.#active = stored
    if (!healthy) this.#startProbation()
  }

  /** The answer of a check that needs no download. */
  #judge(channel: UpdateChannel, manifest: RendererManifest): RendererCheck | undefined {
    const { id, shellApi } = manifest
    const isOf = (bundle: ActiveState | undefined) => bundle?.channel === channel && bundle.manifest.id === id
    if (shellApi !== this.#options.shellApiVersion) return { status: 'incompatible', id, shellApi }
    if (this.#badIds.includes(id)) return { status: 'blacklisted', id }
    const isShown = this.#active ? isOf(this.#active) : id === this.#options.bundledId
    // The next start would drop an outdated bundle, and the next check would offer it again.
    if (isShown || this.#isOutdated(manifest)) return { status: 'up-to-date', id }
    return isOf(this.#staged) ? { status: 'ready', id, downloadedFiles: 0 } : undefined
  }

  #isOutdated({ builtAt }: RendererManifest): boolean {
    return Date.parse(builtAt) < Date.parse(this.#options.bundledBuiltAt)
  }

  async #isIntact(manifest: RendererManifest): Promise<boolean> {
    return (await this.#isTrusted(manifest)) && (await findMissingBlobs(this.#blobs, manifest)).length === 0
  }

  async #isTrusted(manifest: RendererManifest): Promise<boolean> {
    // Its tables take time to build, which a start without page updates needn't spend.
    const { verifyRendererManifestSignature } = await import('./signature.ts')
    return verifyRendererManifestSignature(manifest, this.#options.publicKeys)
  }

  #startProbation() {
    this.#probationUntil = this.#options.now() + this.#options.probationMs
  }

  /** Changes of the active bundle wait for each other, and first for the stored state. */
  #inTurn<Result>(change: () => Promise<Result>): Promise<Result> {
    return this.#changes(async () => {
      await this.#loaded
      return change()
    })
  }
}

const withDefaults = ({
  bundledId,
  bundledBuiltAt = '',
  shellApiVersion = SHELL_API,
  probationMs = PROBATION_MS,
  now = () => Date.now(),
  publicKeys = new Map(),
}: RendererOtaOptions) => ({ bundledId, bundledBuiltAt, shellApiVersion, probationMs, now, publicKeys })
