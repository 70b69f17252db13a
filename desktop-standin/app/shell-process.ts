import { join } from 'node:path'
import { version as electron } from '../../node_modules/electron/package.json'
import { app } from './app.ts'

// What the real shell adds to `process`; packages recognise it by this.
Object.defineProperty(process, 'versions', { value: { ...process.versions, electron } })
Object.assign(process, {
  type: 'browser',
  defaultApp: app.isPackaged ? undefined : true,
  resourcesPath: join(app.getAppPath(), 'public'), // from here a package gets its resources
})
