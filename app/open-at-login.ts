import { mkdir, rm, writeFile } from 'node:fs/promises'
import { dirname, join } from 'node:path'
import { app } from 'electron'

let writing = Promise.resolve()

/** Lets the system start the application when the person signs in to it, or no longer. */
export async function setOpenAtLogin(openAtLogin: boolean): Promise<void> {
  if (process.platform !== 'linux') return app.setLoginItemSettings({ openAtLogin })
  // One after the other, so that the last choice holds.
  writing = writing.catch(() => {}).then(() => writeAutostart(openAtLogin))
  return writing
}

/** Linux desktops start what this folder describes. */
async function writeAutostart(openAtLogin: boolean): Promise<void> {
  const file = join(app.getPath('appData'), 'autostart/harborloom.desktop')
  if (!openAtLogin) return rm(file, { force: true })
  await mkdir(dirname(file), { recursive: true })
  // An AppImage runs from a place that is gone after it.
  const program = process.env.APPIMAGE ?? process.execPath
  await writeFile(file, `[Desktop Entry]\nType=Application\nName=harborloom\nExec="${program}"\n`)
}
