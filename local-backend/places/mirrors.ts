import { mirror } from '#modules/mirror/contract.ts'
import type { Branch, Mirror } from '#modules/mirror/data.ts'
import { recordsOf } from '../records/records.ts'
import type { Change } from '../server/change.ts'

/** A project has one mirror at a time. Linked anew, it takes the place of the one that was unlinked. */
export const mirrors = recordsOf(mirror, 'Mirror', { by: ['placeId'] })

/** Both sides hold the same commit of the branch from now on. */
export function settle(change: Change, known: Mirror, branch: string, agreed: string | undefined): Mirror {
  const settled: Branch = { name: branch, state: 'inStep', agreed, matchedAt: change.now }
  const branches = known.branches.map(other => (other.name === branch ? settled : other))
  return mirrors.change(change, known, { branches, matchedAt: lastMatch(known, branches, change.now) }, 'synced')
}

export const lastMatch = ({ matchedAt }: Mirror, branches: readonly Branch[], now: string) =>
  branches.every(({ state }) => state === 'inStep') ? now : matchedAt

/** A thread is over that joined a branch's two sides: both hold its work now, or somebody has to choose anew. */
export function endMerging(change: Change, threadId: string, isDone: boolean) {
  for (const known of mirrors.rows(change.store).values()) {
    const merged = known.branches.find(({ pause }) => pause?.thread === threadId)
    if (known.state === 'closed' || !merged?.pause) continue
    const freed = { ...merged, pause: { ...merged.pause, thread: undefined } }
    const branches = known.branches.map(branch => (branch === merged ? freed : branch))
    if (isDone) settle(change, known, merged.name, merged.agreed)
    else mirrors.change(change, known, { branches }, 'synced')
  }
}
