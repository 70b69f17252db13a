import { desktop } from '../desktop.ts'
import { strict } from '../strict.ts'

/** What the application opens outside is only kept. */
export const shell = strict<Pick<Electron.Shell, 'openExternal' | 'openPath' | 'showItemInFolder'>>('shell', {
  async openExternal(link) {
    desktop.links.push(link)
  },
  async openPath(path) {
    desktop.links.push(path)
    return ''
  },
  showItemInFolder: path => void desktop.links.push(path),
})
