import type { Thread } from '#modules/thread/data.ts'

export const sideQuestionWords = {
  stopped: 'Side question stopped',
  failed: 'Couldn’t answer the side question',
} as const

/** A question on the side is a thread of its own, which shows as one only once it has taken work. */
export const isHiddenSideQuestion = ({ cameFrom, workStartedAt }: Thread): boolean =>
  cameFrom?.kind === 'side' && !workStartedAt

/** How far a side question is, while that shows where it was asked. */
export function sideQuestionState(thread: Thread): 'working' | 'stopped' | 'failed' | undefined {
  const { state } = thread
  if (!isHiddenSideQuestion(thread)) return undefined
  return state === 'working' || state === 'stopped' || state === 'failed' ? state : undefined
}

/** What was begun from a thread, oldest first. */
export const forksOf = (threads: readonly Thread[], threadId: string): readonly Thread[] =>
  threads
    .filter(({ cameFrom }) => cameFrom?.threadId === threadId)
    .sort((a, b) => Date.parse(a.createdAt) - Date.parse(b.createdAt))
