import { spawnSync } from 'node:child_process'

/** A system that is slow to end a helper holds the application up no longer. */
const LONGEST_END_MS = 2_000

type Running<Answer> = {
  readonly process: Electron.UtilityProcess
  /** Who waits for an answer, by the id of their request. */
  readonly waiting: Map<string, (answer: Answer) => void>
}

type HelperOptions<Answer> = {
  readonly start: () => Electron.UtilityProcess
  /** Reads a message of the helper. Nothing comes of one that isn't an answer. */
  readonly readReply: (message: unknown) => { readonly id: string; readonly answer: Answer } | undefined
  /** What everybody gets who still waits when the process ends. */
  readonly stopped: Answer
}

/** Starts a helper process when there is something to ask, and again when it has ended meanwhile. */
export function superviseHelper<Answer>({ start, readReply, stopped }: HelperOptions<Answer>) {
  let running: Running<Answer> | undefined

  function launch(): Running<Answer> {
    const helper: Running<Answer> = { process: start(), waiting: new Map() }
    helper.process.on('message', message => {
      const reply = readReply(message)
      if (!reply) return
      helper.waiting.get(reply.id)?.(reply.answer)
      helper.waiting.delete(reply.id)
    })
    helper.process.on('error', (type, location) => console.warn(`[harborloom] a helper failed: ${type} ${location}`))
    helper.process.once('exit', () => giveUp(helper))
    return helper
  }

  function giveUp(helper: Running<Answer>) {
    if (running === helper) running = undefined
    for (const answer of helper.waiting.values()) answer(stopped)
    helper.waiting.clear()
  }

  return {
    ask: (id: string, request: unknown): Promise<Answer> =>
      new Promise(resolve => {
        const helper = (running ??= launch())
        helper.process.postMessage(request)
        helper.waiting.set(id, resolve)
      }),
    /** Tells the helper something about a request that it hasn't answered yet. */
    tell(id: string, message: unknown): void {
      if (running?.waiting.has(id)) running.process.postMessage(message)
    },
    stop(): void {
      if (!running) return
      const { pid } = running.process
      // Windows ends a command's shell with the helper, and then nothing leads to what that shell has started.
      if (process.platform === 'win32' && pid) {
        const options = { stdio: 'ignore', windowsHide: true, timeout: LONGEST_END_MS } as const
        spawnSync('taskkill', ['/pid', String(pid), '/T', '/F'], options)
      }
      running.process.kill()
      giveUp(running) // when the application quits, there is no time to wait for the exit
    },
  }
}
