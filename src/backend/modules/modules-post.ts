import { createModuleClient, type ModuleClient } from '#frontend/live/module-client.ts'
import { nameRequest } from '#frontend/live/request-name.ts'
import { askInTime, inTimeClient } from '../ask-in-time.ts'
import { backendAddress } from '../backend-address.ts'

/** Asks one of the backend's endpoints that belong to no module. The answer is given as it came, refusals too. */
export function modulesPost(path: string, body: object, maxMs?: number): Promise<Response> {
  const request = nameRequest(path, body)
  const ask = (signal: AbortSignal) =>
    fetch(backendAddress(path), {
      method: 'POST',
      headers: { 'content-type': 'application/json' },
      body: JSON.stringify({ ...body, requestId: request.id }),
      signal,
    })
  return request.hear(askInTime(ask, { maxMs, isNamed: true }))
}

/** Calls commands outside of `ModulesLive`, such as before somebody has signed in. */
export const createModulesClient = (): ModuleClient => inTimeClient(createModuleClient({ baseUrl: backendAddress('') }))
