import { type ChildProcess, spawn, spawnSync } from 'node:child_process'
import { existsSync } from 'node:fs'
import { buildApplication } from './build-application.ts'
import { findOrInstallChromium, MISSING_CHROMIUM } from './chromium.ts'
import { stage } from './stage.ts'

type Program = { readonly args: readonly string[]; readonly env?: NodeJS.ProcessEnv }

const ELECTRON = 'node_modules/electron'
/** Both are there once the binary has been unpacked. */
const ELECTRON_FILES = [`${ELECTRON}/path.txt`, `${ELECTRON}/dist`]
const NO_SANDBOX = '--no-sandbox'
/** Electron's last words where the system lets it make no sandbox, as for root. */
const SANDBOX_FAILURE = /:FATAL:.*sandbox(?![^]*:FATAL:)/i
/** The application ends with this code when it wants to be started again with the backend that was chosen in it. */
const START_AGAIN = 75
/** One press of Ctrl+C may reach us twice: from the terminal, and from npm, which passes it on. */
const ONE_PRESS_MS = 500

const hasScreen = process.platform !== 'linux' || Boolean(process.env.DISPLAY || process.env.WAYLAND_DISPLAY)
const givenBackend = process.env.QUORVEX_BACKEND_URL || undefined

await stage('Build', buildApplication)
const program = hasScreen ? findProgram() : undefined
const forPeople = givenBackend ? undefined : await import('../local-backend/for-people.ts')
const localBackend = await (program ? forPeople?.startForWindow() : forPeople?.startForPeople())
const backend = givenBackend ?? localBackend?.url

let app: ChildProcess | undefined
let askedToEnd: number | undefined
for (const signal of ['SIGINT', 'SIGTERM', 'SIGHUP'] as const) process.on(signal, () => endFor(signal))
process.stderr.on('error', () => {}) // the terminal was closed

if (program) openApplication(program, { QUORVEX_BACKEND_URL: backend })
else {
  const missing = hasScreen ? MISSING_CHROMIUM : 'There is no display to open a window on.'
  console.log(givenBackend ? missing : `${missing}\nWithout a window, open the address above in a browser.`)
}

/** A closed terminal tells so more than once, but whoever presses Ctrl+C again doesn't want to wait. */
function endFor(signal: NodeJS.Signals) {
  if (askedToEnd === undefined) {
    askedToEnd = performance.now()
    if (app) app.kill()
    else void end(0)
  } else if (signal === 'SIGINT' && performance.now() - askedToEnd > ONE_PRESS_MS) {
    if (app?.pid && app.kill(0)) process.kill(-app.pid, 'SIGKILL')
    else process.exit()
  }
}

/** Opens the window and ends with it: its last writes need their folder, and the backend. */
function openApplication({ args, env }: Program, choice: NodeJS.ProcessEnv) {
  // A terminal inside another Electron application may have ELECTRON_RUN_AS_NODE from it.
  const { QUORVEX_BACKEND_URL: _, ELECTRON_RUN_AS_NODE: __, ...inherited } = process.env
  app = spawn(process.execPath, args, {
    stdio: ['inherit', 'inherit', process.platform === 'linux' ? 'pipe' : 'inherit'],
    // In a group of its own: Ctrl+C is ours to pass on, since Electron doesn't save anything after a second signal.
    detached: process.platform !== 'win32',
    env: { ...inherited, ...env, ...choice, QUORVEX_DEV_SUPERVISED: '1' },
  })
  let lastWords = ''
  app.stderr?.setEncoding('utf8').on('data', (text: string) => {
    process.stderr.write(text)
    lastWords = (lastWords + text).slice(-2000)
  })
  app.once('error', error => {
    console.error(`The window can’t be opened: ${error.message}`)
    void end(1)
  })
  app.once('exit', code => {
    if (askedToEnd !== undefined) void end(code ?? 0)
    else if (code === START_AGAIN) openApplication({ args, env }, {})
    else if (code && SANDBOX_FAILURE.test(lastWords) && !args.includes(NO_SANDBOX)) {
      console.log(
        `Electron runs without its sandbox. ${ELECTRON}/dist/chrome-sandbox, owned by root with mode 4755, brings it back for everybody but root.`,
      )
      openApplication({ args: [...args, NO_SANDBOX], env }, choice)
    } else void end(code ?? 0)
  })
}

async function end(code: number) {
  await localBackend?.stop()
  process.exit(code)
}

/** What shows the window: Electron, else, or where STANDIN_HEADED wants it, the desktop stand-in with a browser. */
function findProgram(): Program | undefined {
  if (!process.env.STANDIN_HEADED) {
    if (hasElectron()) return { args: [`${ELECTRON}/cli.js`, '.'] }
    console.log('Electron’s binary isn’t here: the window is shown by Chromium.')
  }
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
  const { HTTPS_PROXY, npm_config_https_proxy, npm_config_proxy } = process.env
  spawnSync(process.execPath, [`${ELECTRON}/install.js`], {
    stdio: ['ignore', 'inherit', 'inherit'],
    env: {
      ...process.env,
      HTTPS_PROXY: HTTPS_PROXY || npm_config_https_proxy || npm_config_proxy, // else as npm came by its packages
      ELECTRON_GET_USE_PROXY: 'true',
    },
  })
  if (process.platform === 'darwin') {
    // macOS shows notifications of signed applications only.
    spawnSync('codesign', ['--force', '--deep', '--sign', '-', `${ELECTRON}/dist/Electron.app`], { stdio: 'ignore' })
  }
  return isThere()
}
