import { type ChildProcess, spawn } from 'node:child_process'
import { readFileSync, readlinkSync, rmSync } from 'node:fs'
import { join } from 'node:path'
import type { Readable, Writable } from 'node:stream'
import { setTimeout as pause } from 'node:timers/promises'
import { findChromium } from '../../tools/find-chromium.ts'
import { debuggingSwitches } from '../app/command-line.ts'
import { livingProcess } from '../app/living-process.ts'
import { getPath } from '../app/paths.ts'
import { connectDevTools, type DevTools } from './devtools.ts'
import { startRelay } from './relay.ts'

export type Chromium = DevTools & {
  /** Starts the program again: it hands the arguments to the one that runs. */
  again(...args: string[]): void
  readonly ended: Promise<void>
  kill(): void
}

/** Shows the windows on the screen. */
export const HEADED = Boolean(process.env.STANDIN_HEADED)

let running: Promise<Chromium> | undefined

/** One browser serves all windows. It starts with the first page. */
export function chromium(): Promise<Chromium> {
  running ??= start().catch((error: unknown) => {
    running = undefined
    throw error
  })
  return running
}

export async function endChromium(): Promise<void> {
  const browser = await running?.catch(() => undefined)
  browser?.tell('Browser.close') // lets it write what pages stored
  await Promise.race([browser?.ended, pause(2000, undefined, { ref: false })])
  browser?.kill() // one that hangs would keep the next start out of its profile
}

/** Where other programs reach the pages, when the application opened a port for them. */
export function debuggingPort(): number | undefined {
  if (!running || debuggingSwitches().length === 0) return undefined
  try {
    return Number.parseInt(readFileSync(join(folder(), 'DevToolsActivePort'), 'utf8'))
  } catch {
    return undefined // not open yet
  }
}

async function start(): Promise<Chromium> {
  const program = findChromium()
  if (!program) throw new Error('Chromium is missing: install it, or name its file in CHROMIUM_PATH.')
  const [relay] = await Promise.all([startRelay(), profileIsFree()])
  rmSync(join(folder(), 'DevToolsActivePort'), { force: true })

  const place = HEADED ? [] : ['--headless=new', '--screen-info={1600x1000}']
  const flags = [...place, ...FLAGS, ...relay, ...debuggingSwitches(), `--user-data-dir=${folder()}`]
  // A group of its own: Ctrl+C in a terminal ends the application first, which then ends the browser.
  const child: ChildProcess = spawn(program, ['--remote-debugging-pipe', '--no-startup-window', ...flags], {
    detached: true,
    stdio: ['ignore', 'ignore', 'ignore', 'pipe', 'pipe'],
  })
  const ended = new Promise<void>(resolve => child.once('exit', () => resolve()).once('error', () => resolve()))
  void ended.then(() => (running = undefined))

  const devTools = connectDevTools(child.stdio[3] as Writable, child.stdio[4] as Readable)
  const downloads = { behavior: 'allowAndName', downloadPath: downloadFolder(), eventsEnabled: true } as const
  await devTools.send('Browser.setDownloadBehavior', downloads)
  /** Each takes the browser's place when that ends before it has heard of them. */
  const messengers: ChildProcess[] = []
  return {
    ...devTools,
    ended,
    again(...args) {
      messengers.push(spawn(program, [...args, ...flags], { stdio: 'ignore' }).once('error', console.error))
    },
    kill() {
      for (const started of [child, ...messengers]) started.kill('SIGKILL')
    },
  }
}

/** Where the browser puts what pages download, until the application has said where it goes. */
export const downloadFolder = () => join(folder(), 'downloads')

const folder = () => join(getPath('userData'), 'standin-browser')

/** The browser of an application that was killed lives on for a moment, and would take a second one's place. */
async function profileIsFree(): Promise<void> {
  const lock = join(folder(), 'SingletonLock')
  for (let tries = 0; holds(lock); tries++) {
    if (tries === 100) throw new Error(`Another browser uses ${folder()}`)
    await pause(50)
  }
  rmSync(lock, { force: true }) // one from another machine or container would keep it from starting
}

function holds(lock: string): boolean {
  try {
    return livingProcess(Number(readlinkSync(lock).split('-').at(-1))) !== undefined
  } catch {
    return false // nobody does
  }
}

const FLAGS = [
  '--password-store=basic',
  '--no-sandbox',
  '--test-type',
  '--no-first-run',
  '--no-default-browser-check',
  '--disable-dev-shm-usage',
  '--disable-breakpad',
  '--disable-extensions',
  '--disable-back-forward-cache', // a page that comes back loads again
  '--disable-background-networking',
  '--disable-component-update',
  '--disable-sync',
  '--allow-browser-signin=false',
  '--gaia-url=http://127.0.0.1:9',
  '--disable-background-timer-throttling',
  '--disable-backgrounding-occluded-windows',
  '--disable-renderer-backgrounding',
  '--disable-features=CalculateNativeWinOcclusion,Translate,MediaRouter',
  '--enable-features=WebMCP,WebMCPTesting,BlockingFocusWithoutUserActivation',
  '--enable-aggressive-domstorage-flushing',
  '--use-fake-device-for-media-stream',
  '--use-fake-ui-for-media-stream',
  '--autoplay-policy=no-user-gesture-required',
]
