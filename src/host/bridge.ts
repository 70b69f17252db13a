import type { Host } from '#bridge/host.ts'
import type { HostProcedures } from '#bridge/procedures.ts'

declare global {
  /** The main process puts it there before the page's first script; a browser has none. */
  var quorvex: Host | undefined
}

/** The procedures of the main process: `bridge.app.getStore('shell')` calls "app.getStore". */
export const bridge = procedures([]) as HostProcedures

function procedures(path: readonly string[]): object {
  const call = async (input?: unknown) => {
    if (!globalThis.quorvex) throw new Error('This page runs outside the desktop application')
    return globalThis.quorvex.call(path.join('.'), input)
  }
  return new Proxy(call, { get: (_, name) => procedures([...path, String(name)]) })
}

/** Sends off a call whose outcome nobody needs. */
export function fire(call: Promise<unknown>): void {
  call.catch(() => {}) // the host may be quitting
}
