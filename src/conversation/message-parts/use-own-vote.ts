import { useState } from 'react'
import { deepEqual } from '#src/lib/deep-equal.ts'
import { picksAfterVote, type PollView, withPicks } from './poll-view.ts'

type OwnVote = {
  readonly picks: readonly boolean[]
  /** Votes that the backend hasn't answered yet. */
  readonly running: number
  /** The poll that was known when the last answer came. The next one holds the vote. */
  readonly answered?: PollView
}

/** The poll with this person's vote in it from the moment of the click, until the backend's poll has it too. */
export function useOwnVote(poll: PollView, save: ((answer: number) => Promise<unknown>) | undefined) {
  const [own, setOwn] = useState<OwnVote>()
  const isHeld = own !== undefined && (own.running > 0 || deepEqual(own.answered ?? poll, poll))
  if (own && !isHeld) setOwn(undefined)
  else if (own?.running === 0 && !own.answered) setOwn({ ...own, answered: poll })

  const shown = isHeld ? withPicks(poll, own.picks) : poll
  const vote = async (answer: number) => {
    setOwn({ picks: picksAfterVote(shown, answer), running: (own?.running ?? 0) + 1 })
    try {
      await save?.(answer)
      setOwn(latest => latest && { ...latest, running: latest.running - 1 })
    } catch {
      setOwn(undefined) // whoever saves votes has said so
    }
  }
  return { shown, vote }
}
