import { useState } from 'react'
import type { PullRequest } from '#modules/pull-request/data.ts'
import { pullRequestRecords } from '#modules/pull-request/records.ts'
import { defaultToaster } from '#kit/overlays/toast/toaster.ts'
import { failureMessage } from '#src/backend/failure-message.ts'
import { useBusy } from '#src/forms/use-busy.ts'
import { useRecords } from '#src/records/records-binding.tsx'

type PullRequestAction = 'refresh' | 'askReview' | 'merge'

/** Runs one action at a time for a whole list. Who only reads has none. */
export function usePullRequestActions(canRun: boolean) {
  const { commands } = useRecords(pullRequestRecords)
  /** The action under way, and on what. */
  const [running, setRunning] = useState<string>()
  const [, run] = useBusy(async (action: PullRequestAction, { id, number, headSha }: PullRequest) => {
    setRunning(`${action}:${id}`)
    const direct = { direct: true }
    const { result } = action === 'merge' ? commands.merge({ id, headSha }, direct) : commands[action]({ id }, direct)
    const answer = await result
    setRunning(undefined)
    if (!answer.ok) defaultToaster.error(failureMessage(answer.error, 'Action failed. Try again.'))
    else if (action === 'askReview') defaultToaster.success('Review requested.')
    else if (action === 'merge') defaultToaster.success(`Merged #${number}.`)
  })
  return { canRun, running, run }
}

export type PullRequestActions = ReturnType<typeof usePullRequestActions>
