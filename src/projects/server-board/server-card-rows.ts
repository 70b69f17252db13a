import type { Card } from '#modules/card/data.ts'
import type { Thread } from '#modules/thread/data.ts'
import { threadPath } from '#src/navigation/thread-paths.ts'
import type { WorkGroup, WorkRow } from '../rows/work-rows.ts'

/** A project of the server, with its work. */
export type CardsProject = {
  readonly id: string
  readonly name: string
  readonly canEdit: boolean
  readonly cards: readonly Card[]
  readonly threads: readonly Thread[]
}

export type ServerCardRow = {
  readonly card: Card
  readonly project: CardsProject
  /** Those on the card, in its order. */
  readonly threads: readonly WorkRow[]
  /** In epoch milliseconds. */
  readonly createdAt: number
}

/** One of the card's threads is working now. */
export const isAtWork = ({ threads }: ServerCardRow): boolean => threads.some(({ state }) => state === 'Working')

/** All cards of the projects, the newest first. */
export const serverCardRows = (projects: readonly CardsProject[]): readonly ServerCardRow[] =>
  projects
    .flatMap(project => project.cards.map(card => toRow(card, project)))
    .sort((a, b) => b.createdAt - a.createdAt || a.card.id.localeCompare(b.card.id))

const toRow = (card: Card, project: CardsProject): ServerCardRow => ({
  card,
  project,
  threads: card.threadIds.flatMap(threadId => {
    const thread = project.threads.find(({ id }) => id === threadId)
    return thread ? toThreadRow(thread) : []
  }),
  createdAt: Date.parse(card.createdAt) || 0,
})

const groups = {
  waiting: 'Waiting on you',
  failed: 'Waiting on you',
  working: 'Working',
  ready: 'Ready for review',
  done: 'Resolved',
  stopped: 'Resolved',
} as const satisfies Record<Thread['state'], WorkGroup>

const toThreadRow = ({ id, title, state, lastActiveAt, updatedAt }: Thread): WorkRow => ({
  id,
  title,
  state: groups[state],
  at: Date.parse(lastActiveAt ?? updatedAt),
  chat: { id, name: title, url: threadPath(id), kind: 'thread' },
  unread: false,
  files: 0,
  pinned: false,
  pulls: [],
})

export const ALL_PROJECTS = 'all'

/** The rows of one project or all that a search finds. */
export function keptRows(rows: readonly ServerCardRow[], projectId: string, search: string): readonly ServerCardRow[] {
  const query = search.trim().toLowerCase()
  return rows.filter(
    ({ card, project }) =>
      (projectId === ALL_PROJECTS || project.id === projectId) &&
      [card.key, card.title, card.body, project.name].some(text => text.toLowerCase().includes(query)),
  )
}
