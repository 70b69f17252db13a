import type { CardHit, Hit, ThreadHit } from '#modules/search/data.ts'
import { accounts, shownName } from '../people/accounts.ts'
import { newestFirst } from '../server/paging.ts'
import { cards } from './cards.ts'
import { findMessages, hasAll, serverIn, wordsOf, type Found, type Search } from './found-messages.ts'
import { members } from './members.ts'
import { channels, homes, seesChannel } from './places.ts'
import { projects } from './projects.ts'
import { projectOf } from './scopes.ts'
import { workThreads } from './work-threads.ts'

/** Everything of one kind that fits and that the person may read, best first. */
export const findThings: Record<Hit['kind'], (search: Search) => Found> = {
  message: findMessages,
  card: findCards,
  thread: findThreads,
  person: search => named(search, serverPeople(search)),
  place: search => named(search, serverChannels(search)),
}

/** The projects of a server, or the one that is named. */
function projectsIn(search: Search) {
  const { store, userId, placeId } = search
  const serverId = serverIn(search)
  const all = [...projects(store).values()].filter(({ id }) =>
    serverId ? homes(store).get(id) === serverId : placeId === `project:${id}`,
  )
  return all.filter(({ id }) => projectOf(store, userId, id, 'read'))
}

/** Takes a word such as `status:working` out of a search. */
function takeFilter(text: string, name: string): { words: string[]; value: string | undefined } {
  const words = wordsOf(text)
  const filter = words.find(word => word.startsWith(`${name}:`))
  return { words: words.filter(word => word !== filter), value: filter?.slice(name.length + 1) }
}

function findCards(search: Search): Found {
  const { words, value: priority } = takeFilter(search.text, 'priority')
  const hits = projectsIn(search).flatMap(({ id: projectId, name: projectName }) =>
    [...cards(search.store, projectId).values()]
      .filter(card => !priority || card.priority === priority)
      .filter(({ key, title, intent, body }) => hasAll(words, `${key} ${title} ${intent} ${body}`))
      .map(({ id, key, title, intent, body, state, priority: level, updatedAt }): CardHit => ({
        kind: 'card',
        id,
        projectId,
        projectName,
        key,
        title,
        state,
        priority: level,
        updatedAt,
        text: [intent, body].filter(Boolean).join('\n\n'),
      })),
  )
  const [word] = words
  const exact = (hit: CardHit) => hit.key.toLowerCase() === word
  const sorted = newestFirst(hits)
  return { words, hits: [...sorted.filter(exact), ...sorted.filter(hit => !exact(hit))] }
}

function findThreads(search: Search): Found {
  const { words, value: status } = takeFilter(search.text, 'status')
  const names = new Map(projectsIn(search).map(({ id, name }) => [id, name]))
  const hits = [...workThreads.rows(search.store).values()].flatMap((thread): ThreadHit[] => {
    const { id, projectId, title, state, updatedAt } = thread
    const projectName = names.get(projectId)
    if (projectName === undefined || (status && state !== status) || !hasAll(words, title)) return []
    return [{ kind: 'thread', id, projectId, projectName, title, state, updatedAt }]
  })
  return { words, hits: newestFirst(hits) }
}

const named = ({ text }: Search, hits: readonly Hit[]): Found => {
  const words = wordsOf(text)
  return {
    words,
    hits: hits.filter(hit => 'name' in hit && hasAll(words, `${hit.name} ${'display' in hit ? hit.display : ''}`)),
  }
}

function serverPeople(search: Search): Hit[] {
  const { store, placeId } = search
  const list = members(store, serverIn(search) ?? '')
  return [...list.values()].flatMap(({ memberId: id, kind }) => {
    const account = accounts(store).get(id)
    if (!account) return []
    const display = shownName(account) === account.name ? undefined : shownName(account)
    return { kind: 'person', id, placeId, name: account.name, display, ...(kind === 'bot' && { bot: true }) }
  })
}

const serverChannels = (search: Search): Hit[] =>
  [...channels(search.store, serverIn(search) ?? '').values()]
    .filter(channel => !channel.archived && seesChannel(search.store, search.userId, channel))
    .map(({ id, name, kind }) => ({ kind: 'place', id, placeId: `channel:${id}`, name, placeType: kind }))
