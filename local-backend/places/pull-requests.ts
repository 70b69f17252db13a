import { pullRequest as contract } from '#modules/pull-request/contract.ts'
import { ChangeKind, type PullRequest, type Reading } from '#modules/pull-request/data.ts'
import { definePlay } from '../actors/plays.ts'
import { recordsOf } from '../records/records.ts'
import type { Change } from '../server/change.ts'

/** How long the checks of a head are played to run. */
const CHECKS_MS = 4000

export const pullRequests = recordsOf(contract, 'PullRequest')

type Opened = Pick<PullRequest, 'placeId' | 'threadId' | 'repository' | 'title' | 'branch' | 'base' | 'openedBy'> &
  Partial<Pick<PullRequest, 'number'>>

/** Opens a pull request for a thread, or answers the one that is open. Its checks run at once. */
export function openPullRequest(change: Change, wanted: Opened, headSha: string): PullRequest {
  const { threadId, repository } = wanted
  const all = [...pullRequests.rows(change.store).values()]
  const own = all.filter(known => known.threadId === threadId)
  const open = own.find(({ state }) => state === 'open')
  if (open) return open
  const inRepository = all.filter(known => known.repository.name === repository.name)
  const { number = Math.max(0, ...inRepository.map(known => known.number)) + 1 } = wanted
  const id = own.length === 0 ? `pr:${threadId}` : `pr:${threadId}:${own.length + 1}`
  const url = `https://github.com/${repository.name}/pull/${number}`
  const made = pullRequests.make(change, { ...wanted, id, number, url, headSha, checks: 'running', round: 1 }, 'opened')
  runChecks(change, id)
  return made
}

type Told = Partial<Omit<Reading, 'readAt'>>

/** Brings the record in line with what its host says now. A merge is told by itself, all other differences at once. */
export function observe({ store, now, publish }: Change, known: PullRequest, told: Told): PullRequest {
  const { headSha, checks, conflicted, autoMerge, approved, state, title } = { ...known, ...told }
  const differences = {
    pushed: headSha !== known.headSha,
    checksChanged: checks !== known.checks,
    conflictsChanged: !conflicted !== !known.conflicted,
    autoMergeChanged: !autoMerge !== !known.autoMerge,
    approvedChanged: !approved !== !known.approved,
    closed: state === 'closed' && known.state !== 'closed',
    reopened: state === 'open' && known.state !== 'open',
  }
  const what = ChangeKind.options.filter(kind => kind !== 'merged' && differences[kind])
  const merged = state === 'merged' && known.state !== 'merged'
  if (what.length === 0 && !merged && title === known.title) return known

  const round = differences.pushed ? known.round + 1 : known.round
  const changed: PullRequest = { ...known, ...told, round, updatedAt: now, ...(merged && { mergedAt: now }) }
  pullRequests.rows(store).put(known.id, changed)
  if (what.length > 0) publish(contract, 'changed', { ...changed, what, was: known.checks })
  if (merged) publish(contract, 'changed', { ...changed, what: ['merged'], was: checks })
  return changed
}

const checking = definePlay('checks', ({ id }: { id: string }) => [
  {
    afterMs: CHECKS_MS,
    run(change) {
      const known = pullRequests.rows(change.store).get(id)
      if (known?.state === 'open') observe(change, known, { checks: 'passed' })
    },
  },
])

export const runChecks = (change: Change, id: string) => checking.begin(change, id, { id })
