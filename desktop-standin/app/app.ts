import { spawn } from 'node:child_process'
import { EventEmitter } from 'node:events'
import { fileURLToPath } from 'node:url'
import { desktop } from '../desktop.ts'
import { goesAhead } from '../refusable.ts'
import { strict } from '../strict.ts'
import { openWindows } from '../windows/open-windows.ts'
import { application } from './application.ts'
import { commandLine } from './command-line.ts'
import { getPath, setPath } from './paths.ts'
import { takeInstanceLock } from './single-instance.ts'

type Offered =
  | 'commandLine'
  | 'exit'
  | 'getAppMetrics'
  | 'getAppPath'
  | 'getLoginItemSettings'
  | 'getName'
  | 'getPath'
  | 'getVersion'
  | 'isPackaged'
  | 'isReady'
  | 'name'
  | 'quit'
  | 'relaunch'
  | 'requestSingleInstanceLock'
  | 'setAsDefaultProtocolClient'
  | 'setBadgeCount'
  | 'setPath'
  | 'whenReady'

class App extends EventEmitter implements Pick<Electron.App, Offered> {
  readonly isPackaged = Boolean(process.env.STANDIN_PACKAGED)
  readonly commandLine = commandLine as Electron.CommandLine
  /** Only macOS has one, and its badge there. */
  readonly dock =
    process.platform === 'darwin'
      ? { setBadge: (text: string) => this.setBadgeCount(Number(text) || 0), setIcon() {} }
      : undefined
  name = application().name

  #ready = false
  #quitting = false
  #ended = false
  #nextStarts: string[][] = []
  #unlock: (() => void) | undefined
  readonly #begun = new Promise<void>(resolve => this.once('ready', () => resolve()))

  getName = () => this.name
  getVersion = () => application().version
  getAppPath = () => application().folder
  getPath = getPath
  setPath = setPath

  isReady = () => this.#ready
  whenReady = () => this.#begun

  /** The system lets the application begin. */
  begin() {
    if (this.#ready || this.#ended) return
    this.#ready = true
    this.emit('will-finish-launching')
    this.emit('ready', {}, {})
  }

  requestSingleInstanceLock(data: unknown = {}) {
    this.#unlock ??= takeInstanceLock(data, later => {
      this.emit('second-instance', {}, later.argv, later.folder, later.data)
    })
    return this.#unlock !== undefined
  }

  quit() {
    if (this.#quitting || this.#ended) return
    this.#quitting = goesAhead(this, 'before-quit')
    if (!this.#quitting) return
    if (openWindows.size === 0) return this.#finish()
    for (const window of openWindows) window.close()
  }

  /** A window refused to close: the application stays. */
  stay() {
    this.#quitting = false
  }

  windowClosed() {
    if (openWindows.size > 0 || this.#ended) return
    if (this.#quitting) this.#finish()
    else if (!this.emit('window-all-closed')) this.quit()
  }

  #finish() {
    this.#quitting = goesAhead(this, 'will-quit')
    if (this.#quitting) this.exit(Number(process.exitCode ?? 0))
  }

  exit(code = 0) {
    if (this.#ended) return
    this.#ended = true
    for (const window of openWindows) window.destroy()
    this.emit('quit', {}, code)
    this.#unlock?.()
    leave(code, () => {
      const run = fileURLToPath(new URL('./run.mjs', import.meta.url))
      for (const args of this.#nextStarts) spawn(process.execPath, [run, ...args], { stdio: 'inherit' }).unref()
    })
  }

  relaunch({ args = process.argv.slice(1) }: Electron.RelaunchOptions = {}) {
    this.#nextStarts.push(args)
  }

  setAsDefaultProtocolClient(scheme: string) {
    desktop.schemes.push(scheme)
    return true
  }

  setBadgeCount(count = 0) {
    desktop.badge = count
    return true
  }

  get badgeCount() {
    return desktop.badge
  }

  set badgeCount(count: number) {
    desktop.badge = count
  }

  setLoginItemSettings({ openAtLogin = false }: Electron.Settings) {
    desktop.openAtLogin = openAtLogin
  }

  getLoginItemSettings(): Electron.LoginItemSettings {
    const { openAtLogin } = desktop
    return {
      openAtLogin,
      executableWillLaunchAtLogin: openAtLogin,
      wasOpenedAtLogin: false,
      status: openAtLogin ? 'enabled' : 'not-registered',
      launchItems: [],
    }
  }

  getAppMetrics(): Electron.ProcessMetric[] {
    const { rss } = process.memoryUsage()
    const memory = { workingSetSize: Math.round(rss / 1024), peakWorkingSetSize: process.resourceUsage().maxRSS }
    const cpu = { percentCPUUsage: 0, idleWakeupsPerSecond: 0 }
    return [{ type: 'Browser', pid: process.pid, creationTime: STARTED, cpu, memory }]
  }
}

const STARTED = Date.now() - process.uptime() * 1000

/** A test outlives its application; the start script ends the process. */
let leave = (_code: number, _startAgain: () => void) => {}
export function leaveWith(way: typeof leave): void {
  leave = way
}

strict('app', App.prototype)
export const app = new App()
