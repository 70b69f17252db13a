import { join } from 'node:path'
import { app } from 'electron'
import { RendererOta } from './renderer-updates/renderer-ota.ts'
import { readBundledRenderer } from './renderer-updates/shipped-pages.ts'
import { configuredPublicKeys } from './renderer-updates/pinned-keys.ts'
import type { RendererFile } from './runtime/page-files.ts'
import { updateNotice, type NoticeBoard, type UpdateChannel } from './updates/update-notice.ts'

const LATEST_POLL_MS = 60_000
const RELEASE_POLL_MS = 900_000

export type RendererUpdates = ReturnType<typeof createRendererUpdates>

/** Brings newer pages to an application that stays as it is. */
export function createRendererUpdates(backend: string, shell: NoticeBoard) {
  let updater: RendererOta | undefined
  let channel: UpdateChannel = 'release'
  let reload = () => {}
  let timer: NodeJS.Timeout | undefined
  let checking = false

  const notice = updateNotice(shell)

  function schedule() {
    clearInterval(timer)
    const period = channel === 'latest' ? LATEST_POLL_MS : RELEASE_POLL_MS
    timer = setInterval(() => {
      if (!notice.isOfPages()) void checkNow()
    }, period)
    timer.unref() // no reason to keep the process alive
  }

  async function checkNow() {
    if (!updater || checking || notice.isTakenByApplication()) return
    checking = true
    try {
      const found = await updater.checkForUpdate()
      if (found.status !== 'ready' || notice.isTakenByApplication()) return
      notice.announcePages(found.id)
    } catch (error) {
      console.error('[harborloom] Renderer update check failed', error)
    } finally {
      checking = false
    }
  }

  async function follow(ota: RendererOta, next: UpdateChannel) {
    const { shouldReload } = await ota.setChannel(next)
    notice.withdrawPages()
    schedule()
    if (shouldReload) reload()
    await checkNow()
  }

  async function apply(ota: RendererOta) {
    const { applied } = await ota.applyStaged()
    notice.withdrawPages()
    if (applied) reload()
    else await checkNow() // some of its files are gone: they are fetched again
  }

  async function rollBack(ota: RendererOta) {
    const crash = await ota.reportCrash()
    if (crash.rolledBack) console.warn(`[harborloom] Rolled back renderer bundle ${crash.badId}`)
  }

  /** The given function loads the main window's page again. */
  function startRendererUpdates(initial: UpdateChannel, reloadPages: () => void, bundled = readBundledRenderer()) {
    if (updater || !(app.isPackaged || process.env.QUORVEX_ENABLE_RENDERER_OTA === '1')) return
    channel = initial
    reload = reloadPages
    updater = new RendererOta({
      storageDir: join(app.getPath('userData'), 'renderer'),
      baseUrl: backend,
      channel,
      bundledId: bundled?.id,
      bundledBuiltAt: bundled?.builtAt,
      publicKeys: configuredPublicKeys(),
    })
    schedule()
    app.once('will-quit', () => clearInterval(timer))
    void checkNow()
  }

  /** The applied bundle's file for a request of the pages; nothing leaves it to the shipped pages. */
  async function resolveRendererFile(path: string): Promise<RendererFile | undefined> {
    await updater?.ready() // else the first page would mix the files of two bundles
    return updater?.resolveFile(path)
  }

  function setRendererChannel(next: UpdateChannel) {
    if (!updater || next === channel) return
    channel = next
    follow(updater, next).catch(logFailure)
  }

  /** Shows the announced pages. False where pages never change by themselves. */
  function applyRendererUpdate(): boolean {
    if (!updater) return false
    apply(updater).catch(logFailure)
    return true
  }

  const retryRendererUpdate = () => void checkNow()

  /** The page has loaded and stayed up. */
  const markRendererHealthy = () => void updater?.markHealthy().catch(logFailure)

  /** True when the page falls back to the shipped files and should be loaded again. */
  function reportRendererCrash(): boolean {
    if (!updater?.inProbation) return false
    rollBack(updater).catch(logFailure)
    return true
  }

  return {
    startRendererUpdates,
    resolveRendererFile,
    setRendererChannel,
    applyRendererUpdate,
    retryRendererUpdate,
    markRendererHealthy,
    reportRendererCrash,
  }
}

const logFailure = (error: unknown) => console.error('[harborloom] Renderer update failed', error)
