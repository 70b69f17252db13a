import type { Consequence } from '#core/contract.ts'
import { randomId } from '#core/random-id.ts'
import { createModuleClient, type ModuleClient } from '#frontend/live/module-client.ts'
import { onceAgreed } from '#src/lib/asked-first.ts'
import { fetchInSession } from '#src/lib/session-scope.ts'
import { askInTime, inTimeClient } from '../ask-in-time.ts'
import { backendAddress } from '../backend-address.ts'

/** The endpoints that belong to no module. Each says what it sets off, as a command does in its contract. */
const ENDPOINTS = {
  '/projects/create': null,
  '/projects/from-template': null,
  '/projects/clone': 'Starts a project, whose work uses credits',
  '/projects/save-template': null,
  '/projects/export': null,
  '/project-rows/remove': 'Deletes everything that this project holds',
  '/api/github-app/setup': 'Connects this server with GitHub',
  '/orpc/binding/list': null,
  '/orpc/thread/list': null,
} satisfies Record<string, Consequence>

/** Asks an endpoint. The answer is given as it came, refusals too. */
export function modulesPost(path: keyof typeof ENDPOINTS, body: object, maxMs?: number): Promise<Response> {
  const named = JSON.stringify({ requestId: randomId(), ...body })
  const ask = (signal: AbortSignal) =>
    fetchInSession(backendAddress(path), {
      method: 'POST',
      headers: { 'content-type': 'application/json' },
      body: named,
      signal,
    })
  return onceAgreed(ENDPOINTS[path], () => askInTime(ask, { maxMs, isNamed: true }))
}

/** Calls commands outside of `ModulesLive`, such as before somebody has signed in. */
export const createModulesClient = (): ModuleClient => inTimeClient(createModuleClient({ baseUrl: backendAddress('') }))
