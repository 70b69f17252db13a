import { app, autoUpdater, shell as desktop } from 'electron'
import { macUpdater } from './updates/mac-updater.ts'
import type { PlatformUpdater, UpdaterListener } from './updates/platform-updater.ts'
import { updateNotice, type NoticeBoard, type UpdateChannel } from './updates/update-notice.ts'

/** Four hours. */
const EVERY = 14_400_000

export type AppUpdates = ReturnType<typeof createAppUpdates>

/** Keeps the installed application up to date; an update is installed only when the person asks. */
export function createAppUpdates(backend: string, shell: NoticeBoard) {
  let started = false
  let busy = false
  let channel: UpdateChannel = 'release'
  let updater: PlatformUpdater | undefined
  let retry = () => {}

  const notice = updateNotice(shell)

  const listener: UpdaterListener = {
    upToDate() {
      busy = false
      notice.showStep(null)
    },
    downloading: notice.showDownload,
    downloaded(version, message) {
      busy = false
      notice.announceApplication(version, message)
    },
    failed(error) {
      console.error('[harborloom] Update failed', error)
      busy = false
      notice.showFailure('Update failed. Click to retry.')
    },
  }

  function check() {
    busy = true
    notice.showStep({ phase: 'checking' })
    updater?.check(channel).catch(listener.failed)
  }

  function offerDownload() {
    const message = 'Install harborloom for automatic updates. Your profile stays with you.'
    notice.showStep({ phase: 'manual', message })
  }

  async function start() {
    if (process.platform === 'darwin') updater = macUpdater(backend, listener)
    else {
      // Large, and a developer's build never needs it.
      const { packageUpdater } = await import('./updates/package-updater.ts')
      updater = packageUpdater(listener)
    }
    if (!updater) {
      retry = () => {
        offerDownload()
        desktop.openExternal(`${backend}/download/linux`).catch(listener.failed)
      }
      return offerDownload()
    }

    retry = check
    check()
    const timer = setInterval(() => {
      if (!busy && !notice.isAnnounced()) check()
    }, EVERY)
    timer.unref() // no reason to keep the process alive
    app.once('will-quit', () => clearInterval(timer))
  }

  /** Begins to look for updates, once. The given function runs before the application quits for one. */
  function checkForUpdates(beforeQuit: () => void, initial: UpdateChannel) {
    if (started || !app.isPackaged) return
    started = true
    channel = initial
    autoUpdater.on('before-quit-for-update', beforeQuit)
    start().catch(listener.failed)
  }

  function retryUpdate() {
    if (!busy) retry()
  }

  function installUpdate() {
    if (!notice.isAnnounced() || !notice.isReady()) return
    try {
      updater?.install()
    } catch (error) {
      listener.failed(error)
    }
  }

  function setUpdateChannel(next: UpdateChannel) {
    if (next === channel) return
    channel = next
    if (updater && !busy && !notice.isAnnounced()) check()
  }

  return { checkForUpdates, retryUpdate, installUpdate, setUpdateChannel }
}
