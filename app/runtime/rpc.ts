import { ipcMain } from 'electron'
import { checked } from './checked.ts'
import { PAGE_ORIGIN } from './page-origin.ts'
import { Failure, type Procedure, type Router } from './procedure.ts'
import type { StoreService, StoreTable } from './stores.ts'
import { fromOurWindow } from './trusted-sender.ts'
import type { Windows } from './windows.ts'

type Routers = Readonly<Record<string, Router>>

/** Answers what pages ask for over the channel `rpc`. */
export function serveProcedures<Stores extends StoreTable>(
  routers: Routers,
  { nameOf }: Pick<Windows, 'nameOf'>,
  stores: StoreService<Stores>,
): void {
  const ours = { origin: PAGE_ORIGIN, hasWindow: (contentsId: number) => nameOf(contentsId) !== undefined }

  ipcMain.handle('rpc', async (event, path: unknown, given: unknown) => {
    const procedure = findProcedure(routers, String(path))
    const window = fromOurWindow(event, ours) && nameOf(event.sender.id)
    if (!procedure || !window || !procedure.trust.includes(window)) {
      throw new Error(`${String(path)} isn't available to this window`)
    }
    const input = procedure.input ? checked(procedure.input, given) : given
    try {
      return { ok: true, value: (await procedure.run({ input, fail, stores })) ?? null }
    } catch (error) {
      if (!(error instanceof Failure)) throw error
      return { ok: false, failure: { code: error.code, data: error.data } }
    }
  })
}

/** Own members only: a page could ask for `account.constructor`. */
function findProcedure(routers: Routers, path: string): Procedure | undefined {
  const [router = '', name = ''] = path.split('.')
  const procedures = Object.hasOwn(routers, router) ? routers[router] : undefined
  return procedures && Object.hasOwn(procedures, name) ? procedures[name] : undefined
}

function fail(code: string, data?: unknown): never {
  throw new Failure(code, data)
}
