import { app } from 'electron'
import { AppImageUpdater, autoUpdater, DebUpdater } from 'electron-updater'
import type { PlatformUpdater, UpdaterListener } from './platform-updater.ts'
import type { UpdateChannel } from './update-notice.ts'

/** Replaces the installed package on Windows and Linux; nothing where the application isn't installed by one. */
export function packageUpdater(listener: UpdaterListener): PlatformUpdater | undefined {
  const updater = autoUpdater
  if (updater instanceof AppImageUpdater) return undefined

  let current: UpdateChannel = 'release'
  const isSupported = updater.isUpdateSupported
  updater.isUpdateSupported = update => (current === 'latest' || !isPreRelease(update.version)) && isSupported(update)
  updater.autoInstallOnAppQuit = false
  updater.logger = null // its failures come as events

  const isLinux = process.platform === 'linux'
  const hint = isLinux ? 'Your system may ask for permission to install.' : undefined
  updater.on('error', listener.failed)
  updater.on('update-available', () => listener.downloading())
  updater.on('update-not-available', listener.upToDate)
  updater.on('download-progress', ({ percent }) =>
    listener.downloading(Math.min(100, Math.max(0, Math.round(percent)))),
  )
  updater.on('update-downloaded', ({ version }) => listener.downloaded(version, hint))

  return {
    async check(channel) {
      current = channel
      updater.channel = channel
      updater.allowPrerelease = channel === 'latest'
      // Naming the channel has allowed every downgrade; only a pre-release may go back to the last release.
      updater.allowDowngrade = channel === 'release' && isPreRelease(app.getVersion())
      await updater
        .checkForUpdates()
        .then(found => found?.downloadPromise)
        .catch(() => {}) // told by the event `error`
    },
    install() {
      // The updater's first choice, dpkg, can't fetch what a new version depends on.
      if (updater instanceof DebUpdater) process.env.ELECTRON_BUILDER_LINUX_PACKAGE_MANAGER = 'apt'
      updater.quitAndInstall(!isLinux, true)
    },
  }
}

const isPreRelease = (version: string) => version.split('+', 1).some(core => core.includes('-'))
