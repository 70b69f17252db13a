import { EventEmitter } from 'node:events'
import { strict } from '../strict.ts'
import { permissionHandlers } from './permissions.ts'
import { protocol } from './protocol.ts'
import { webRequest } from './web-request.ts'

/** What every window shares. Downloads are its event `will-download`. */
class Session extends EventEmitter {
  readonly protocol = protocol
  readonly webRequest = webRequest
  readonly #bridges = new Map<string, string>()

  setPermissionCheckHandler(handler: typeof permissionHandlers.check) {
    permissionHandlers.check = handler
  }

  setPermissionRequestHandler(handler: typeof permissionHandlers.request) {
    permissionHandlers.request = handler
  }

  setDisplayMediaRequestHandler(handler: typeof permissionHandlers.screen) {
    permissionHandlers.screen = handler
  }

  registerPreloadScript({ filePath, id = filePath }: Electron.PreloadScriptRegistration) {
    this.#bridges.set(id, filePath)
    return id
  }

  /** The files of the scripts that run before those of a window. */
  bridges = () => [...this.#bridges.values()]
}
strict('session', Session.prototype)

export const defaultSession = new Session()
/** There is one profile, so packages that ask for a session of their own get this one too. */
export const session = strict('session', { defaultSession, fromPartition: () => defaultSession })
