import type { Consequence } from '#core/contract.ts'
import { createModuleClient, type ModuleClient } from '#frontend/live/module-client.ts'
import { nameRequest } from '#frontend/live/request-name.ts'
import { onceAgreed } from '#src/lib/asked-first.ts'
import { fetchInSession } from '#src/lib/session-scope.ts'
import { askInTime, inTimeClient } from '../ask-in-time.ts'
import { backendAddress } from '../backend-address.ts'

const STARTS_PROJECT = 'Starts a project, whose work uses credits'

/** The endpoints that belong to no module. Each says what it sets off, as a command does in its contract. */
const ENDPOINTS = {
  '/projects/create': STARTS_PROJECT,
  '/projects/from-template': STARTS_PROJECT,
  '/projects/clone': STARTS_PROJECT,
  '/projects/save-template': null,
  '/projects/export': null,
  '/project-rows/remove': 'Deletes everything that this project holds',
  '/api/github-app/setup': 'Connects this server with GitHub',
  '/orpc/binding/list': null,
  '/orpc/thread/list': null,
} satisfies Record<string, Consequence>

/** The commands that make the same. A project goes as its channel does. */
const MAKERS: Readonly<Record<string, string>> = {
  '/projects/create': 'channel.create',
  '/projects/from-template': 'channel.create',
  '/projects/clone': 'channel.create',
  '/projects/save-template': 'project.saveTemplate',
}

/** Asks an endpoint. The answer is given as it came, refusals too. */
export function modulesPost(path: keyof typeof ENDPOINTS, body: object, maxMs?: number): Promise<Response> {
  const request = nameRequest(path, body, MAKERS[path])
  const ask = (signal: AbortSignal) =>
    fetchInSession(backendAddress(path), {
      method: 'POST',
      headers: { 'content-type': 'application/json' },
      body: JSON.stringify({ ...body, requestId: request.id }),
      signal,
    })
  return onceAgreed(ENDPOINTS[path], async () => {
    const answer = await askInTime(ask, { maxMs, isNamed: true })
    if (answer.status < 500) request.forget()
    return answer
  })
}

/** Calls commands outside of `ModulesLive`, such as before somebody has signed in. */
export const createModulesClient = (): ModuleClient => inTimeClient(createModuleClient({ baseUrl: backendAddress('') }))
