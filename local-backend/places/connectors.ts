import { connector as contract } from '#modules/connector/contract.ts'
import type { AgentCard, Connector } from '#modules/connector/data.ts'
import { recordsOf } from '../records/records.ts'
import type { Change } from '../server/change.ts'
import type { Store } from '../server/store.ts'

export const connectors = recordsOf(contract, 'Connector', { relation: 'can_manage_connectors' })

/** The connectors that have a way in. The key itself is needed by nobody here, so it is never stored. */
const signedIn = (store: Store) => store.table<true>('connectorSignIns')
export const signIn = ({ store }: Change, id: string) => signedIn(store).put(id, true)
export const signOut = ({ store }: Change, id: string) => signedIn(store).remove(id)

/**
 * What trying a connector would have brought. No other machine is asked: a server at `down.…` doesn't answer, one
 * at `mcp.…` wants a sign-in, as those of well-known services do, and all have the same two tools.
 */
export function outcomeOf(
  store: Store,
  { id, url, auth, protocol }: Pick<Connector, 'id' | 'url' | 'auth' | 'protocol'>,
): Partial<Connector> {
  const isAgent = protocol === 'a2a'
  const nothing = { tools: [], agentCard: undefined }
  if (isDown(url)) return { ...nothing, status: 'failing', error: 'The server didn’t answer' }
  const isOpen =
    (auth.kind === 'none' && !wantsSignIn(url)) || ('secret' in auth && auth.secret) || signedIn(store).get(id)
  if (!isOpen) return { ...nothing, status: 'needsSignIn', error: 'The server needs a sign-in' }
  return {
    tools: isAgent ? [] : TOOLS,
    agentCard: isAgent ? cardOf(url) : undefined,
    status: 'connected',
    error: undefined,
  }
}

const wantsSignIn = (url: string) => new URL(url).hostname.startsWith('mcp.')
export const isDown = (url: string) => new URL(url).hostname.startsWith('down.')

const query = { type: 'object', properties: { query: { type: 'string' } }, required: ['query'] }
const TOOLS: Connector['tools'] = [
  { name: 'search', description: 'Search by words', input: query },
  { name: 'read', description: 'Read one page', input: { type: 'object', properties: { id: { type: 'string' } } } },
]

export function cardOf(url: string): AgentCard {
  const { hostname } = new URL(url)
  return {
    name: hostname,
    description: `The agent at ${hostname}`,
    version: '1.0.0',
    url,
    protocolVersion: '0.3.0',
    streaming: false,
    skills: [{ id: 'answer', name: 'Answer', description: 'Answers questions', tags: ['questions'] }],
  }
}

const PRIVATE =
  /^(?:localhost|.*\.(?:local|localhost|internal)|0\..*|10\..*|127\..*|169\.254\..*|192\.168\..*|172\.(?:1[6-9]|2\d|3[01])\..*|\[.*\])$/

export const isPrivate = (url: string) => PRIVATE.test(new URL(url).hostname)
