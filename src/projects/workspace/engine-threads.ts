import type { Ask } from '#modules/ask/data.ts'
import type { Card } from '#modules/card/data.ts'
import { threadPlaceId } from '#modules/project/place.ts'
import type { PullRequest } from '#modules/pull-request/data.ts'
import type { ThreadLinkRow } from '#src/places/projects/use-thread-rows.ts'
import { pullRequestChip } from '../pull-requests/pull-request-look.ts'
import type { EngineThread, ThreadPull } from '../rows/work-rows.ts'
import { waitingOnText } from '../set-aside/waiting.ts'

type Around = {
  readonly projectId: string
  readonly cards: readonly Pick<Card, 'title' | 'threadIds'>[]
  readonly pulls: readonly PullRequest[]
  readonly asks: readonly Ask[]
} & Parameters<typeof waitingOnText>[2]

/** The project's threads with the cards, pull requests and questions that belong to them. */
export function toEngineThreads(threads: readonly ThreadLinkRow[], around: Around): readonly EngineThread[] {
  const { projectId, cards, pulls, asks } = around
  return threads.map(thread => {
    const { id, state } = thread
    const card = cards.find(({ threadIds }) => threadIds.includes(id))?.title
    const waitingOn = state === 'waiting' ? waitingOnText(asks, threadPlaceId(projectId, id), around) : undefined
    return {
      ...thread,
      ...(card && { card }),
      pulls: pulls.filter(({ threadId }) => threadId === id).map(toThreadPull),
      ...(waitingOn && { waitingOn }),
    }
  })
}

const toThreadPull = (pull: PullRequest): ThreadPull => ({
  id: pull.id,
  number: pull.number,
  repository: pull.repository.name,
  title: pull.title,
  branch: pull.branch,
  url: pull.url,
  state: pull.state,
  word: pullRequestChip(pull).word,
  ...(pull.autoMerge && { autoMerge: true }),
  ...(pull.approved && { approved: true }),
})
