import { createModuleClient, type ModuleClient } from '#frontend/live/module-client.ts'
import { backendAddress } from '../backend-address.ts'

/** Asks one of the backend's endpoints that belong to no module. The answer is given as it came, refusals too. */
export const modulesPost = (path: string, body: unknown, signal?: AbortSignal): Promise<Response> =>
  fetch(backendAddress(path), {
    method: 'POST',
    headers: { 'content-type': 'application/json' },
    body: JSON.stringify(body),
    signal,
  })

/** Calls commands outside of `ModulesLive`, such as before somebody has signed in. */
export const createModulesClient = (): ModuleClient => createModuleClient({ baseUrl: backendAddress('') })
