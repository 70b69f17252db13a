import { autoUpdater } from 'electron'
import type { PlatformUpdater, UpdaterListener } from './platform-updater.ts'

const FEEDS = { latest: 'latest.json', release: 'feed.json' }

/** The system's own updater, which reads what the backend offers. */
export function macUpdater(backend: string, listener: UpdaterListener): PlatformUpdater {
  autoUpdater.on('error', listener.failed)
  autoUpdater.on('update-available', () => listener.downloading())
  autoUpdater.on('update-not-available', listener.upToDate)
  autoUpdater.on('update-downloaded', (_event, _notes, version) => listener.downloaded(version || 'the latest version'))

  return {
    async check(channel) {
      const url = `${backend}/releases/darwin-${process.arch}/${FEEDS[channel]}`
      autoUpdater.setFeedURL({ url, serverType: 'json' })
      autoUpdater.checkForUpdates()
    },
    install: () => autoUpdater.quitAndInstall(),
  }
}
