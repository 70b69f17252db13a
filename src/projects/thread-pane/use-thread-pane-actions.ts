import { useState } from 'react'
import type { Thread } from '#modules/thread/data.ts'
import { threadRecords } from '#modules/thread/records.ts'
import { isNetworkFailure } from '#src/backend/failure-message.ts'
import { afterLastWords } from '#src/conversation/session/send-as-own.ts'
import { threadSessionPort } from '#src/conversation/session/session-ports.ts'
import { errorText } from '#src/lib/error-text.ts'
import { KEPT_MS, useKeyed } from '#src/lib/kept-keys.ts'
import { oneAtATime } from '#src/lib/one-at-a-time.ts'
import { forkTitle, threadTitleFromText } from '#src/places/projects/thread-commands.ts'
import { isOvertaken } from '#src/records/record-errors.ts'
import { useRecords } from '#src/records/records-binding.tsx'
import { waitHere } from '#src/lib/wait-here.ts'
import { type ThreadProblem, threadProblems } from './thread-words.ts'

/** Of the thread as it stands now: a colleague may have changed it first. */
type ProblemOf = (thread: Thread) => ThreadProblem

/** What a person does with an open thread. What didn't work is held until they go on; a fork and a question answer it. */
export function useThreadPaneActions(thread: Thread, onOpenThread: (threadId: string) => void) {
  const { id, projectId, title } = thread
  const { commands } = useRecords(threadRecords)
  const keyed = useKeyed(KEPT_MS)
  const [failed, setFailed] = useState<{ readonly problem: ProblemOf }>()

  const run = async <Answer>({ settled }: { readonly settled: Promise<Answer> }, problem: ProblemOf) => {
    setFailed(undefined)
    try {
      return await settled
    } catch (error) {
      setFailed({
        problem: now => {
          const { title: said, detail, unanswered = detail } = problem(now)
          const known = isNetworkFailure(error) ? unanswered : detail
          return { title: said, detail: isOvertaken(error) ? errorText(error, known) : known }
        },
      })
      return undefined
    }
  }
  const start = (kind: 'fork' | 'side', words: string | undefined, name: string) => {
    const input = { projectId, title: name, ...(words && { brief: words }), from: { threadId: id, kind } }
    const send = (requestId: string) => commands.start(input, { direct: true, requestId }).settled
    return run({ settled: keyed(kind, send, { sent: input }) }, () => threadProblems[kind])
  }

  return {
    problem: failed?.problem(thread),
    clearProblem: () => setFailed(undefined),
    rename: (name: string, requestId: string) =>
      run(commands.rename({ id, title: name }, { requestId, replaces: thread }), threadProblems.rename),
    /** It shows only once the last words are there. Asked for again until then, it is the same deed. */
    move: (move: 'stop' | 'finish' | 'reopen') =>
      oneAtATime(`${move} ${id}`, () =>
        afterLastWords(threadSessionPort(id, projectId), async () => {
          void run(commands[move]({ id }), now => threadProblems.move(now, move))
        }),
      ),
    setAside: (until: number) =>
      run(commands.setAside({ id, until: new Date(until).toISOString() }), () => threadProblems.setAside),
    fork: async (words?: string) => {
      let hasBegun = true
      await oneAtATime(`fork ${id} ${words ?? ''}`, async () => {
        const name = words ? threadTitleFromText(words) : forkTitle(title)
        const { answer: fork, isHere } = await waitHere(start('fork', words, name))
        if (fork && isHere) onOpenThread(fork.id)
        hasBegun = fork !== undefined
      })
      return hasBegun
    },
    side: async (question: string) => (await start('side', question, threadTitleFromText(question))) !== undefined,
  }
}

export type ThreadPaneActions = ReturnType<typeof useThreadPaneActions>
