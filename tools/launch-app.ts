import { type ChildProcess, spawn, type SpawnOptions } from 'node:child_process'
import { mkdtempSync, rmSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { setTimeout as pause } from 'node:timers/promises'
import type { Browser, Page } from 'playwright-core'
import type { control } from '#standin'

type Commands = (typeof control)['do']

export type RunningApp = {
  /** The page of the first window. */
  readonly page: Page
  /** The pages of all windows. */
  pages(): Page[]
  /** What a person or the system does around the pages: `do.menu('File', 'Settings…')`. */
  readonly do: {
    [Name in keyof Commands]: (...args: Parameters<Commands[Name]>) => Promise<ReturnType<Commands[Name]>>
  }
  readonly process: ChildProcess
  /** Gives the exit code once the application has ended, by itself or by `stop`. */
  readonly ended: Promise<number | null>
  stop(): Promise<void>
}

export type LaunchOptions = {
  readonly main?: string
  readonly args?: readonly string[]
  readonly env?: NodeJS.ProcessEnv
  /** The folder of its settings. Without one it gets a new one, which goes with it. */
  readonly profile?: string
}

/** Starts the built application in the desktop stand-in, without a screen, and waits for its first page. */
export async function launchApp(options: LaunchOptions = {}): Promise<RunningApp> {
  const { main = 'dist/main/main.cjs', args = [], env } = options
  const profile = options.profile ?? mkdtempSync(join(tmpdir(), 'desktop-app-'))
  const folders = { XDG_CONFIG_HOME: profile, XDG_DOWNLOAD_DIR: profile, STANDIN_SCRATCH: '' }
  const app = startDesktop([main, '--remote-debugging-port=0', ...args], {
    env: { ...process.env, ...folders, STANDIN_CONTROL: '0', ...env },
    stdio: ['ignore', 'inherit', 'inherit', 'ipc'], // the application ends when we do
  })
  const playwright = import('playwright-core') // loads while the application starts
  const ended = new Promise<number | null>(resolve => app.once('exit', resolve))
  void ended.then(() => options.profile ?? rmSync(profile, { recursive: true, force: true }))
  const early = ended.then(code => Promise.reject(new Error(`The application ended with code ${code}`)))

  const port = new Promise<number>(resolve => app.once('message', message => resolve(Number(message))))
  const commands = remote(await Promise.race([port, early]))
  const browser = await Promise.race([connect(commands, playwright), early])
  early.catch(() => {}) // from now on the end is no surprise
  const pages = () => browser.contexts().flatMap(context => context.pages())
  const [page] = pages()
  if (!page) throw new Error('The application opened no window')
  page.context().setDefaultTimeout(60_000) // for a busy machine
  await page.waitForLoadState()

  return {
    page,
    pages,
    do: commands,
    process: app,
    ended,
    async stop() {
      await browser.close() // only the connection
      if (app.exitCode === null) await commands.quit()
      await ended
    },
  }
}

/** Runs a main script in the desktop stand-in; `npm run journeys` names Electron instead. */
export function startDesktop(args: readonly string[], options: SpawnOptions): ChildProcess {
  const electron = process.env.JOURNEYS_ELECTRON
  return electron
    ? spawn(electron, ['dist/electron/control.cjs', ...args], options)
    : spawn(process.execPath, ['dist/standin/run.mjs', ...args], options)
}

function remote(port: number): RunningApp['do'] {
  const send = async (...command: unknown[]) => {
    const reply = await fetch(`http://127.0.0.1:${port}`, { method: 'POST', body: JSON.stringify(command) })
    const { value, error } = (await reply.json()) as { value?: unknown; error?: string }
    if (error) throw new Error(error)
    return value
  }
  const named = (name: string | symbol) => (name === 'then' ? undefined : (...args: unknown[]) => send(name, ...args))
  return new Proxy({} as RunningApp['do'], { get: (_, name) => named(name) })
}

/** The browser opens its port a moment after the start. */
async function connect(
  commands: RunningApp['do'],
  playwright: Promise<typeof import('playwright-core')>,
): Promise<Browser> {
  const { chromium } = await playwright
  for (;;) {
    const { debuggingPort, windows } = await commands.state()
    // Without `noDefaults` playwright would force the light colours.
    if (debuggingPort && windows[0]?.url) {
      return chromium.connectOverCDP(`http://127.0.0.1:${debuggingPort}`, { noDefaults: true })
    }
    await pause(50)
  }
}
