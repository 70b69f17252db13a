import { EventEmitter } from 'node:events'
import { app } from '../app/app.ts'
import { desktop } from '../desktop.ts'
import { strict } from '../strict.ts'

type Offered = 'checkForUpdates' | 'getFeedURL' | 'quitAndInstall' | 'setFeedURL'

/** What a check finds comes from the control. */
class AutoUpdater extends EventEmitter implements Pick<Electron.AutoUpdater, Offered> {
  getFeedURL = () => desktop.feed ?? ''

  setFeedURL({ url }: Electron.FeedURLOptions) {
    desktop.feed = url
  }

  checkForUpdates() {
    if (!desktop.feed) throw new Error('Update URL is not set')
    this.emit('checking-for-update')
  }

  quitAndInstall() {
    this.emit('before-quit-for-update')
    app.quit()
  }
}
strict('autoUpdater', AutoUpdater.prototype)

export const autoUpdater = new AutoUpdater()
