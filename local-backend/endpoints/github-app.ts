import { z } from '#core/zod.ts'
import { definePage } from '../actors/outside-pages.ts'
import { servers } from '../places/places.ts'
import { connections, newCommit, type Repository } from '../places/repositories.ts'
import { mayIn } from '../places/rights.ts'
import type { Change, MakeChange } from '../server/change.ts'
import { notAllowed, type Ask, type Routes } from '../server/endpoint.ts'
import { htmlPage } from '../server/html-page.ts'
import type { Store } from '../server/store.ts'
import { plainEndpoint } from './plain.ts'

type Installing = { readonly serverId: string; readonly organization: string; readonly isConnected: boolean }

/** The repositories of an organization on GitHub, in the order in which it lets the app reach them. */
const NAMES = ['app', 'website', 'design-tokens', 'infrastructure', 'handbook', 'experiments']
const AT_FIRST = 3

/** Takes the place of GitHub's page on which an organization lets the app in. */
const installing = definePage('github', ({ serverId, organization, isConnected }: Installing) => ({
  title: isConnected ? `${organization} on GitHub` : 'Let harborloom reach your repositories?',
  text: isConnected
    ? 'This plays GitHub’s settings. The button lets harborloom reach one more repository.'
    : `This plays GitHub’s installation page. The organization is “${organization}”.`,
  button: isConnected ? 'Add a repository' : 'Install',
  press: change => letIn(change, serverId, organization),
}))

export const gitHubRoutes = (store: Store, change: MakeChange, person: (ask: Ask) => string): Routes => ({
  'POST /api/github-app/setup': plainEndpoint(z.object({ serverId: z.string() }), ({ serverId }, ask) => {
    if (!mayIn(store, serverId, person(ask), 'can_manage_github')) throw notAllowed()
    const organization = (servers(store).get(serverId)?.name ?? '').toLowerCase().replace(/[^a-z0-9]+/g, '-')
    const isConnected = connections(store).get(serverId) !== undefined
    const back = new URL('/github/installed', originOf(ask)).href
    return { url: change(context => installing.open(context, { serverId, organization, isConnected }, back)) }
  }),

  'GET /github/installed': () =>
    htmlPage({ title: 'GitHub is connected', body: '<p>You can close this page and go back to harborloom.' }),
})

/** Where the caller reached the backend: a browser speaks HTTP/2, which names it otherwise. */
function originOf({ headers: { host, ':authority': authority } }: Ask): string {
  return typeof authority === 'string' ? `https://${authority}` : `http://${host}`
}

function letIn({ store, newId }: Change, serverId: string, organization: string) {
  const known = connections(store).get(serverId) ?? []
  const count = known.length > 0 ? known.length + 1 : AT_FIRST
  const fresh = NAMES.slice(known.length, count).map((name): Repository => ({
    name: `${organization}/${name}`,
    private: name !== 'website',
    branches: [{ name: 'main', tip: newCommit(newId()) }],
  }))
  connections(store).put(serverId, [...known, ...fresh])
}
