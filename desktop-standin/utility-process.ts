import { type ChildProcess, fork } from 'node:child_process'
import { EventEmitter } from 'node:events'
import { app } from './app/app.ts'
import { strict, strictClass } from './strict.ts'

type Offered = 'kill' | 'pid' | 'postMessage' | 'stderr' | 'stdout'

class UtilityProcess extends EventEmitter implements Pick<Electron.UtilityProcess, Offered> {
  readonly #child: ChildProcess

  constructor(child: ChildProcess) {
    super()
    this.#child = child
    child.on('spawn', () => this.emit('spawn'))
    child.on('message', message => this.emit('message', message))
    child.on('exit', code => this.emit('exit', code ?? 1))
  }

  get pid() {
    return this.#child.pid
  }

  get stdout() {
    return this.#child.stdout as NodeJS.ReadableStream | null
  }

  get stderr() {
    return this.#child.stderr as NodeJS.ReadableStream | null
  }

  postMessage(message: unknown) {
    if (this.#child.connected) this.#child.send(message as object)
  }

  kill() {
    return this.#child.kill()
  }
}
strictClass(UtilityProcess)

export const utilityProcess = strict('utilityProcess', {
  fork(script: string, args: string[] = [], options: Electron.ForkOptions = {}): UtilityProcess {
    if (!app.isReady()) throw new Error('utilityProcess cannot be created before app is ready.')
    const { env, cwd, execArgv = [], stdio = 'inherit' } = options
    const streams = Array.isArray(stdio) ? stdio : (['ignore', stdio, stdio] as ('ignore' | 'inherit' | 'pipe')[])
    const child = fork(script, args, {
      env: env as NodeJS.ProcessEnv | undefined,
      cwd,
      execArgv: [...execArgv, '--import', PORT],
      stdio: [...streams, 'ipc'],
      serialization: 'advanced',
    })
    return new UtilityProcess(child)
  },
})

const PORT = new URL('./utility.mjs', import.meta.url).href
