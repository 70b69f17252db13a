import { mkdir, rm, writeFile } from 'node:fs/promises'
import { dirname, join } from 'node:path'
import { app } from 'electron'

/** Lets the system start the application when the person signs in to it, or no longer. */
export async function setOpenAtLogin(openAtLogin: boolean): Promise<void> {
  if (process.platform !== 'linux') return app.setLoginItemSettings({ openAtLogin })
  // Linux desktops start what this folder describes.
  const file = join(app.getPath('appData'), 'autostart/harborloom.desktop')
  if (!openAtLogin) return rm(file, { force: true })
  await mkdir(dirname(file), { recursive: true })
  // An AppImage runs from a place that is gone after it.
  const program = process.env.APPIMAGE ?? process.execPath
  await writeFile(file, `[Desktop Entry]\nType=Application\nName=harborloom\nExec="${program}"\n`)
}
