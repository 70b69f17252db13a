import { mkdirSync } from 'node:fs'
import { join } from 'node:path'
import type { App } from 'electron'
import { debuggingPort, userDataFor } from './backend.ts'

/** Keeps a developer's build apart from the installed one, and opens its pages to tools. */
export function prepareDevelopment(app: App): void {
  const profile = userDataFor(app.getPath('userData'))
  mkdirSync(profile, { recursive: true }) // the shell refuses a folder that isn't there
  app.setPath('userData', profile)

  if (debuggingPort && !app.commandLine.hasSwitch('remote-debugging-port')) {
    console.log(`[harborloom] debugging port ${debuggingPort} on 127.0.0.1`)
    app.commandLine.appendSwitch('remote-debugging-port', String(debuggingPort))
    app.commandLine.appendSwitch('remote-debugging-address', '127.0.0.1')
  }
  void app.whenReady().then(() => app.dock?.setIcon(join(app.getAppPath(), 'build/icon-dev.png')))
}
