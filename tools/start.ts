import { type ChildProcess, spawn, spawnSync } from 'node:child_process'
import { existsSync } from 'node:fs'
import { buildApplication } from './build-application.ts'
import { findOrInstallChromium, MISSING_CHROMIUM } from './chromium.ts'
import { stage } from './stage.ts'

type Program = { readonly args: readonly string[]; readonly env?: NodeJS.ProcessEnv }

const ELECTRON = 'node_modules/electron'
/** Both are there once the binary has been unpacked. */
const ELECTRON_FILES = [`${ELECTRON}/path.txt`, `${ELECTRON}/dist`]
/** The application ends with this code when it wants to be started again with the backend that was chosen in it. */
const START_AGAIN = 75

const hasScreen = process.platform !== 'linux' || Boolean(process.env.DISPLAY || process.env.WAYLAND_DISPLAY)
const givenBackend = process.env.QUORVEX_BACKEND_URL || undefined

await stage('Build', buildApplication)
const program = hasScreen ? findProgram() : undefined
const localBackend = givenBackend ? undefined : await (await import('../local-backend/for-people.ts')).startForPeople()
const backend = givenBackend ?? localBackend?.url

let app: ChildProcess | undefined
// Once: whoever presses Ctrl+C again doesn't want to wait.
for (const signal of ['SIGINT', 'SIGTERM'] as const) process.once(signal, () => void (app ? app.kill() : end(0)))

if (program) openApplication(program, { QUORVEX_BACKEND_URL: backend })
else {
  const missing = hasScreen ? MISSING_CHROMIUM : 'There is no display to open a window on.'
  console.log(givenBackend ? missing : `${missing}\nWithout a window, open the address above in a browser.`)
}

/** Opens the window and ends with it: its last writes need their folder, and the backend. */
function openApplication({ args, env }: Program, choice: NodeJS.ProcessEnv) {
  const { QUORVEX_BACKEND_URL: _, ...inherited } = process.env
  app = spawn(process.execPath, args, {
    stdio: 'inherit',
    env: { ...inherited, ...env, ...choice, QUORVEX_DEV_SUPERVISED: '1' },
  })
  app.once('exit', code => {
    if (code === START_AGAIN) openApplication({ args, env }, {})
    else void end(code ?? 0)
  })
}

async function end(code: number) {
  await localBackend?.stop()
  process.exit(code)
}

/** What shows the window: Electron, else the desktop stand-in with a browser. */
function findProgram(): Program | undefined {
  if (hasElectron()) return { args: [`${ELECTRON}/cli.js`, '.'] }
  console.log('Electron’s binary isn’t here: the window is shown by Chromium.')
  const chromium = findOrInstallChromium()
  if (!chromium) return undefined
  return {
    args: ['dist/standin/run.mjs', 'dist/main/main.cjs'],
    env: { CHROMIUM_PATH: chromium, STANDIN_HEADED: '1' },
  }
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
