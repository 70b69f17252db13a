import { EventEmitter } from 'node:events'
import { strict } from './strict.ts'

type Handler = (event: object, ...args: unknown[]) => unknown
type Offered = 'handle' | 'removeHandler'

class IpcMain extends EventEmitter implements Pick<Electron.IpcMain, Offered> {
  readonly #handlers = new Map<string, Handler>()

  handle(channel: string, handler: (event: never, ...args: never[]) => unknown) {
    if (this.#handlers.has(channel)) throw new Error(`Attempted to register a second handler for '${channel}'`)
    this.#handlers.set(channel, handler as Handler)
  }

  removeHandler(channel: string) {
    this.#handlers.delete(channel)
  }

  /** A page's request. A failure is told as text, as the real shell does. */
  async answer(channel: string, event: object, args: unknown[]): Promise<{ value: unknown; failure?: string }> {
    try {
      const handler = this.#handlers.get(channel)
      if (!handler) throw new Error(`No handler registered for '${channel}'`)
      return { value: await handler(event, ...args) }
    } catch (error) {
      console.error(`Error occurred in handler for '${channel}':`, error)
      return { value: undefined, failure: `Error invoking remote method '${channel}': ${String(error)}` }
    }
  }
}
strict('ipcMain', IpcMain.prototype)

export const ipcMain = new IpcMain()
