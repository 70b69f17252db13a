import { spawn } from 'node:child_process'
import { once } from 'node:events'
import { existsSync, mkdtempSync, readFileSync, rmSync, writeFileSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { expect, onTestFinished, test } from 'vitest'
import { eventually } from '#core/testing/eventually.ts'
import { findChromium } from '../../tools/find-chromium.ts'
import { livingProcess } from '../app/living-process.ts'

const MAIN = `const { app, BrowserWindow } = require('electron')
app.whenReady().then(() => new BrowserWindow().loadURL('about:blank')).catch(() => {})`

test.skipIf(process.platform === 'win32')('ending the application while its browser starts leaves none', async () => {
  const folder = mkdtempSync(join(tmpdir(), 'browser-'))
  onTestFinished(() => rmSync(folder, { recursive: true, force: true }))
  const main = join(folder, 'main.cjs')
  const program = join(folder, 'browser')
  const started = join(folder, 'started')
  writeFileSync(main, MAIN)
  // Opens windows as on a screen, which isn't there.
  writeFileSync(program, `#!/bin/sh\necho $$ >> ${started}\nexec ${findChromium()} --headless=new "$@"\n`, {
    mode: 0o755,
  })

  const env = {
    ...process.env,
    CHROMIUM_PATH: program,
    STANDIN_HEADED: '1',
    STANDIN_SCRATCH: '',
    XDG_CONFIG_HOME: folder,
  }
  const app = spawn(process.execPath, ['dist/standin/run.mjs', main], { env, stdio: 'ignore' })
  await eventually(() => expect(existsSync(started)).toBe(true))
  app.kill('SIGINT')
  await once(app, 'exit')
  const browsers = readFileSync(started, 'utf8').trim().split('\n').map(Number)
  await eventually(() => expect(browsers.filter(livingProcess)).toEqual([]))
})
