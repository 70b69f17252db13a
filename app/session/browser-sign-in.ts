import { randomBytes } from 'node:crypto'
import { app, shell } from 'electron'
import { listenForSignIn } from '../loopback-sign-in.ts'
import type { Provider } from '../session.ts'
import { SignInFailed } from './sign-in-errors.ts'

type Listener = Awaited<ReturnType<typeof listenForSignIn>>

/** Signs in on a provider's page in the system's browser. `exchange` turns its one-time token into a session. */
export function createBrowserSignIn(backend: string, exchange: (token: string) => Promise<boolean>) {
  /** Goes with the browser and has to come back; only the newest sign-in can finish. */
  let pending: string | undefined
  let waiting: Listener | undefined

  async function finish(token: string, state: string): Promise<boolean> {
    if (!pending || state !== pending) return false
    pending = undefined
    return exchange(token)
  }

  async function start(provider: Provider): Promise<'opened' | 'replaced' | 'signed-in'> {
    const state = randomBytes(24).toString('base64url')
    pending = state
    const page = `${backend}/sign-in/${provider}?app=${state}`
    // The browser comes back by a link of the application's scheme, which only an installed build owns.
    if (app.isPackaged) {
      await shell.openExternal(page)
      return 'opened'
    }

    waiting?.cancel()
    waiting = undefined
    const listener = await listenForSignIn(finish)
    if (pending !== state) {
      listener.cancel()
      return 'replaced'
    }
    waiting = listener
    try {
      await shell.openExternal(`${page}&back=${encodeURIComponent(listener.url)}`)
    } catch (error) {
      listener.cancel()
      throw error
    }
    const outcome = await listener.done
    if (outcome === true) return 'signed-in'
    if (outcome === 'replaced' || waiting !== listener) return 'replaced'
    throw new SignInFailed()
  }

  /** Keeps a late answer from the browser from replacing a person who has signed in another way. */
  function forget() {
    pending = undefined
    waiting = undefined
  }

  return { start, finish, forget }
}
