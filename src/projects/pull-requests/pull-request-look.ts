import type { IconName } from '#design/icons/icon.tsx'
import type { PullRequest } from '#modules/pull-request/data.ts'

type PullRequestChip = {
  readonly icon: IconName
  readonly tone: 'active' | 'neutral' | 'warning' | 'danger'
  readonly word: string
  /** What screen readers hear. */
  readonly label: string
}

type Standing = Pick<PullRequest, 'number' | 'state' | 'checks' | 'failedChecks' | 'conflicted'>

const checksWords = { running: 'checks running', passed: 'checks passed', failed: 'checks failed' } as const

export function pullRequestChip({ number, state, checks, failedChecks = [], conflicted }: Standing): PullRequestChip {
  if (state === 'merged') return { icon: 'merge', tone: 'active', word: 'Merged', label: `#${number} merged` }
  if (state === 'closed') {
    return { icon: 'close', tone: 'neutral', word: 'Closed', label: `#${number} closed without a merge` }
  }
  if (conflicted) {
    return { icon: 'warning', tone: 'warning', word: 'Conflicts', label: `#${number} open, merge conflicts` }
  }
  const hasFailed = checks === 'failed'
  const words = checks === 'unknown' ? '' : `, ${checksWords[checks]}`
  const names = hasFailed && failedChecks.length > 0 ? ` (${failedChecks.join(', ')})` : ''
  return {
    icon: 'eye',
    tone: hasFailed ? 'danger' : 'neutral',
    word: 'Open',
    label: `#${number} open${words}${names}`,
  }
}

type Described = Standing & Pick<PullRequest, 'repository' | 'branch' | 'base'>

const branchesOf = ({ branch, base }: Described) => `${branch} -> ${base}`

/** For a pull request whose number stands beside it. */
export function pullRequestSummary(pull: Described): string {
  const { repository } = pull
  return [repository.name, branchesOf(pull), summaryNote(pull)].filter(Boolean).join(' · ')
}

function summaryNote({ state, conflicted, checks, failedChecks = [] }: Described): string | undefined {
  if (state !== 'open' || (checks === 'unknown' && !conflicted)) return undefined
  if (conflicted) return 'Merge conflicts'
  if (checks === 'failed') return ['Checks failed', failedChecks.join(', ')].filter(Boolean).join(': ')
  return checks === 'running' ? 'Checks running' : 'Checks passed'
}

/** For a list, where only what is wrong matters. */
export function pullRequestLine(pull: Described): string {
  const { repository, number, state, conflicted, checks, failedChecks = [] } = pull
  return [
    `${repository.name} #${number}`,
    branchesOf(pull),
    state === 'open' && conflicted && 'Merge conflicts',
    checks === 'failed' && failedChecks.length > 0 && `Failing: ${failedChecks.join(', ')}`,
  ]
    .filter(Boolean)
    .join(' · ')
}
