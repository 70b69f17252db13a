import { app, autoUpdater, shell as desktop } from 'electron'
import { macUpdater } from './updates/mac-updater.ts'
import type { PlatformUpdater, UpdaterListener } from './updates/platform-updater.ts'
import type { NoticeBoard, UpdateChannel, UpdateNotice } from './updates/update-notice.ts'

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

  const isAnnounced = () => shell.state().update !== null

  /** New pages that are announced keep their notice until there is an update of the whole application. */
  function show(updateStatus: UpdateNotice['updateStatus']) {
    if (shell.state().updateStatus?.kind !== 'reload') shell.update({ updateStatus })
  }

  const listener: UpdaterListener = {
    upToDate() {
      busy = false
      show(null)
    },
    downloading: percent => shell.update({ updateStatus: { phase: 'downloading', percent } }),
    downloaded(version, message) {
      busy = false
      shell.update({ update: version, updateStatus: { phase: 'ready', message } })
    },
    failed(error) {
      console.error('[harborloom] Update failed', error)
      busy = false
      shell.update({ update: null, updateStatus: { phase: 'error', message: 'Update failed. Click to retry.' } })
    },
  }

  function check() {
    busy = true
    show({ phase: 'checking' })
    updater?.check(channel).catch(listener.failed)
  }

  function offerDownload() {
    const message = 'Install harborloom for automatic updates. Your profile stays with you.'
    show({ phase: 'manual', message })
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
      if (!busy && !isAnnounced()) check()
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
    if (!isAnnounced() || shell.state().updateStatus?.phase !== 'ready') return
    try {
      updater?.install()
    } catch (error) {
      listener.failed(error)
    }
  }

  function setUpdateChannel(next: UpdateChannel) {
    if (next === channel) return
    channel = next
    if (updater && !busy && !isAnnounced()) check()
  }

  return { checkForUpdates, retryUpdate, installUpdate, setUpdateChannel }
}
