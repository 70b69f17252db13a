import type { Thread } from '#modules/thread/data.ts'
import { setAside, workThreads } from '../places/work-threads.ts'
import type { Change } from '../server/change.ts'
import { definePlay } from './plays.ts'
import { pauseWork, workAgain } from './thread-work.ts'

type Return = { readonly threadId: string; readonly afterMs: number }

const returning = definePlay('thread returns', ({ threadId, afterMs }: Return) => [
  {
    afterMs,
    run(change) {
      const known = workThreads.rows(change.store).get(threadId)
      if (known?.asideUntil) bringBack(change, known, known.requestedBy)
    },
  },
])

/** Nothing happens in a thread that is set aside, until its time comes or somebody brings it back. */
export function putAside(change: Change, known: Thread, until: string, by: string): Thread {
  pauseWork(change, known.id)
  const afterMs = Date.parse(until) - Date.parse(change.now)
  returning.begin(change, known.id, { threadId: known.id, afterMs })
  return setAside(change, known, until, by)
}

export function bringBack(change: Change, known: Thread, by: string): Thread {
  returning.end(change, known.id)
  if (!known.asideUntil) return known
  if (known.state === 'working') workAgain(change, known)
  return setAside(change, known, undefined, by)
}
