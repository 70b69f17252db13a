import { app } from '../app/app.ts'
import { strict } from '../strict.ts'

type Offered = 'handle' | 'isProtocolHandled' | 'registerSchemesAsPrivileged' | 'unhandle'
type Handler = (request: Request) => Response | Promise<Response>

const handlers = new Map<string, Handler>()

export const protocol = strict<Pick<Electron.Protocol, Offered>>('protocol', {
  registerSchemesAsPrivileged() {
    if (app.isReady()) throw new Error('protocol.registerSchemesAsPrivileged should be called before app is ready')
  },
  handle(scheme, handler) {
    if (handlers.has(scheme)) throw new Error(`Failed to register protocol: ${scheme}`)
    handlers.set(scheme, handler as Handler)
  },
  unhandle(scheme) {
    if (!handlers.delete(scheme)) throw new Error(`Failed to unhandle protocol: ${scheme}`)
  },
  isProtocolHandled: scheme => handlers.has(scheme),
})

/** The application's own answer to a request, or nothing when it doesn't handle the scheme. */
export function handled(request: Request): Response | Promise<Response> | undefined {
  return handlers.get(new URL(request.url).protocol.slice(0, -1))?.(request)
}
