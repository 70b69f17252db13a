import type { Consequence } from '#core/contract.ts'
import type { Host } from '#bridge/host.ts'
import type { HostProcedures } from '#bridge/procedures.ts'
import { onceAgreed } from '#src/lib/asked-first.ts'
import { lookUp } from '#src/lib/look-up.ts'

declare global {
  /** The main process puts it there before the page's first script; a browser has none. */
  var quorvex: Host | undefined
}

/** The procedures of the main process: `bridge.app.getStore('shell')` calls "app.getStore". */
export const bridge = procedures([]) as HostProcedures

type Path = {
  [Router in keyof HostProcedures]: `${Router}.${keyof HostProcedures[Router] & string}`
}[keyof HostProcedures]

const ownAccount = { never: 'Only the person signs in' }

/** What each procedure sets off when an agent presses for a person, as a command says in its contract. */
const CONSEQUENCES: Readonly<Record<Path, Consequence>> = {
  'account.signedIn': null,
  'account.enter': null,
  'account.me': null,
  'account.guest': null,
  'account.signIn': ownAccount,
  'account.signInWith': ownAccount,
  'account.sendResetCode': ownAccount,
  'account.resetWithEmailCode': ownAccount,
  'account.signOut': 'Signs you out',
  'account.signOutEverywhere': 'Signs you out everywhere',
  'shell.voice': null,
  'shell.setVoice': null,
  'shell.setRings': null,
  'shell.setActivity': null,
  'shell.setPath': null,
  'shell.opened': null,
  'shell.left': null,
  'shell.retryUpdate': null,
  'shell.installUpdate': 'Closes the application to update it',
  'infrastructure.download': null,
  'infrastructure.cancelDownload': null,
  'app.openWindow': null,
  'app.getStore': null,
  'app.setStore': null,
  'app.keysStatus': null,
  'app.askKeyPermission': 'Lets this application hear keys that you press in others',
  'app.screenAccess': null,
  'app.idleMs': null,
  'app.pickScreen': 'Shows your screen to the others in the call',
}

function procedures(path: readonly string[]): object {
  const name = path.join('.')
  const call = (input?: unknown) =>
    onceAgreed(lookUp(CONSEQUENCES, name) ?? null, async () => {
      if (!globalThis.quorvex) throw new Error('This page runs outside the desktop application')
      return globalThis.quorvex.call(name, input)
    })
  return new Proxy(call, { get: (_, name) => procedures([...path, String(name)]) })
}

/** Sends off a call whose outcome nobody needs. */
export function fire(call: Promise<unknown>): void {
  call.catch(() => {}) // the host may be quitting
}
