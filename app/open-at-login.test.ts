import { existsSync } from 'node:fs'
import { readFile } from 'node:fs/promises'
import { join } from 'node:path'
import { app } from 'electron'
import { expect, test } from 'vitest'
import { setOpenAtLogin } from './open-at-login.ts'

test.runIf(process.platform === 'linux')('the last choice holds, however quickly it follows another', async () => {
  const file = join(app.getPath('appData'), 'autostart/harborloom.desktop')
  await Promise.all([setOpenAtLogin(true), setOpenAtLogin(false)])
  expect(existsSync(file)).toBe(false)
  await Promise.all([setOpenAtLogin(false), setOpenAtLogin(true)])
  expect(await readFile(file, 'utf8')).toContain(`Exec="${process.execPath}"`)
})
