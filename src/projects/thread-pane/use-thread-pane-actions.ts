import { useState } from 'react'
import type { Thread } from '#modules/thread/data.ts'
import { threadRecords } from '#modules/thread/records.ts'
import { isNetworkFailure } from '#src/backend/failure-message.ts'
import { oneAtATime } from '#src/lib/one-at-a-time.ts'
import { forkTitle, threadTitleFromText } from '#src/places/projects/thread-commands.ts'
import type { CommandResult } from '#src/records/commands/commands.ts'
import { isOvertaken } from '#src/records/record-errors.ts'
import { useRecords } from '#src/records/records-binding.tsx'
import { waitHere } from '#src/lib/wait-here.ts'
import { type ThreadProblem, threadProblems } from './thread-words.ts'

/** Of the thread as it stands now: a colleague may have changed it first. */
type ProblemOf = (thread: Thread) => ThreadProblem
type Running<Answer> = { readonly result: Promise<CommandResult<Answer>> }

/** What a person does with an open thread. What didn't work is held until they go on; a fork and a question answer it. */
export function useThreadPaneActions(thread: Thread, onOpenThread: (threadId: string) => void) {
  const { id, projectId, title } = thread
  const { commands } = useRecords(threadRecords)
  const [failed, setFailed] = useState<{ readonly problem: ProblemOf }>()

  const run = async <Answer>({ result }: Running<Answer>, problem: ProblemOf) => {
    setFailed(undefined)
    const answer = await result
    if (answer.ok) return answer.value
    const { error } = answer
    setFailed({
      problem: now => {
        const { title: said, detail, unanswered = detail } = problem(now)
        const known = isNetworkFailure(error) ? unanswered : detail
        return { title: said, detail: isOvertaken(error) ? error.message : known }
      },
    })
    return undefined
  }
  const start = (kind: 'fork' | 'side', words: string | undefined, name: string) => {
    const input = { projectId, title: name, ...(words && { brief: words }), from: { threadId: id, kind } }
    return run(commands.start(input, { direct: true }), () => threadProblems[kind])
  }

  return {
    problem: failed?.problem(thread),
    clearProblem: () => setFailed(undefined),
    rename: (name: string, requestId: string) =>
      run(commands.rename({ id, title: name }, { requestId, replaces: thread }), threadProblems.rename),
    move: (move: 'stop' | 'finish' | 'reopen') => run(commands[move]({ id }), now => threadProblems.move(now, move)),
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
