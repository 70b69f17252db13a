import { spawn, spawnSync } from 'node:child_process'
import { existsSync } from 'node:fs'
import { buildApplication } from './build-application.ts'
import { requireChromium } from './chromium.ts'
import { stage } from './stage.ts'

const ELECTRON = 'node_modules/electron'
/** Both are there once the binary has been unpacked. */
const ELECTRON_FILES = [`${ELECTRON}/path.txt`, `${ELECTRON}/dist`]

const hasScreen = process.platform !== 'linux' || Boolean(process.env.DISPLAY || process.env.WAYLAND_DISPLAY)
const givenBackend = process.env.QUORVEX_BACKEND_URL

await stage('Build', buildApplication)
const backend = givenBackend ?? (await import('../local-backend/main.ts')).url

if (hasScreen) openApplication()
else if (givenBackend) console.log('There is no display to open a window on.')
else console.log('There is no display to open a window on: open the address above in a browser.')

/** Opens the window and ends with it. */
function openApplication() {
  const [command, args, env] = hasElectron()
    ? [process.execPath, [`${ELECTRON}/cli.js`, '.'], {}]
    : [process.execPath, ['dist/standin/run.mjs', 'dist/main/main.cjs'], standinSettings()]
  const app = spawn(command, args, { stdio: 'inherit', env: { ...process.env, ...env, QUORVEX_BACKEND_URL: backend } })
  process.once('exit', () => app.kill())
  app.once('exit', code => process.exit(code ?? 0))
}

function standinSettings() {
  console.log('Electron’s binary isn’t here: the window is shown by Chromium.')
  return { CHROMIUM_PATH: requireChromium(), STANDIN_HEADED: '1' }
}

/** Fetches Electron's binary at the first start, unless ELECTRON_SKIP_BINARY_DOWNLOAD says no. */
function hasElectron(): boolean {
  const isThere = () => ELECTRON_FILES.every(file => existsSync(file))
  if (isThere()) return true
  if (process.env.ELECTRON_SKIP_BINARY_DOWNLOAD) return false
  console.log('Fetching Electron (once) …')
  spawnSync(process.execPath, [`${ELECTRON}/install.js`], { stdio: ['ignore', 'inherit', 'ignore'] })
  return isThere()
}
