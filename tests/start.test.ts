import { spawn } from 'node:child_process'
import { once } from 'node:events'
import { mkdtempSync, rmSync, writeFileSync } from 'node:fs'
import { createServer, type AddressInfo } from 'node:net'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { expect, onTestFinished, test } from 'vitest'
import { eventually } from '#core/testing/eventually.ts'
import { findChromium } from '../tools/find-chromium.ts'

// A start with a window, though there is no screen here.
test.skipIf(process.platform !== 'linux')(
  'the window changes to another backend and back, the local one stays, and both end with the terminal',
  async () => {
    const folder = mkdtempSync(join(tmpdir(), 'start-'))
    const browser = join(folder, 'browser')
    writeFileSync(browser, `#!/bin/sh\nexec ${findChromium()} --headless=new "$@"\n`, { mode: 0o755 })
    const control = await freePort()
    const env = {
      ...process.env,
      DISPLAY: ':0',
      CHROMIUM_PATH: browser,
      XDG_CONFIG_HOME: folder,
      STANDIN_HEADED: '1', // also where Electron's binary is
      STANDIN_SCRATCH: '',
      STANDIN_CONTROL: String(control),
      ELECTRON_SKIP_BINARY_DOWNLOAD: '1',
      QUORVEX_BACKEND_URL: '',
      PORT: '0',
    }
    const start = spawn(process.execPath, ['tools/run.mjs', 'start'], { env, stdio: ['ignore', 'pipe', 'inherit'] })
    onTestFinished(async () => {
      if (start.exitCode === null && start.kill('SIGINT')) await once(start, 'exit')
      rmSync(folder, { recursive: true })
    })
    let told = ''
    start.stdout.on('data', text => (told += text))

    const send = async (...command: string[]) => {
      const reply = await fetch(`http://127.0.0.1:${control}`, { method: 'POST', body: JSON.stringify(command) })
      return (await reply.json()) as { value: { windows: { title: string }[] } }
    }
    const shows = (title: string) =>
      eventually(async () => expect((await send('state')).value.windows[0]?.title).toContain(title))

    await shows('127.0.0.1')
    const [backend = ''] = /http:\S+/.exec(told) ?? []
    await send('menu', 'View', 'Backend: Production')
    await shows('Production')
    await send('menu', 'View', 'Backend: Dev copy')
    await shows('Dev copy')
    expect((await fetch(`${backend}/api/telemetry-config`)).ok).toBe(true)

    start.kill('SIGHUP') // as when its terminal is closed
    expect(await once(start, 'exit')).toEqual([0, null])
    await expect(send('state')).rejects.toThrow('fetch failed')
  },
)

async function freePort(): Promise<number> {
  const server = createServer().listen(0, '127.0.0.1')
  await once(server, 'listening')
  const { port } = server.address() as AddressInfo
  server.close()
  return port
}
