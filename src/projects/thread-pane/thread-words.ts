import type { Thread } from '#modules/thread/data.ts'
import { stateLook } from '../threads/thread-look.ts'

export const threadMoveVerbs = {
  restart: 'restart the thread',
  finish: 'resolve the thread',
  stop: 'stop the thread',
  reopen: 'reopen the thread',
  bringBack: 'bring the thread back',
} as const
export type ThreadMove = keyof typeof threadMoveVerbs

/** What a person is asked before an agent may press the entry. */
export const threadMoveConfirm = {
  stop: 'Stops this thread’s work. Reopen starts it again.',
  finish: 'Marks the thread resolved and moves it to the Resolved group. A message in it brings it back.',
} as const

export type ThreadProblem = {
  readonly title: string
  readonly detail: string
  /** What is known when no answer came. */
  readonly unanswered?: string
}

const AGAIN = 'Try again in a moment.'
const notStarted = {
  detail: `Nothing was started. ${AGAIN}`,
  unanswered: `We can’t tell whether it was started. ${AGAIN}`,
}

/** What to say when a thread stayed as it was. */
export const threadProblems = {
  rename: ({ title }: Thread): ThreadProblem => ({
    title: 'Couldn’t rename the thread',
    detail: `It’s back to “${title}”. ${AGAIN}`,
  }),
  move: ({ state }: Thread, move: ThreadMove): ThreadProblem => ({
    title: `Couldn’t ${threadMoveVerbs[move]}`,
    detail: `It’s still ${stateLook(state).state.toLowerCase()}. ${AGAIN}`,
  }),
  setAside: { title: 'Couldn’t set the thread aside', detail: `It’s still in your list. ${AGAIN}` },
  fork: { title: 'Couldn’t fork the thread', ...notStarted },
  side: { title: 'Couldn’t ask the side question', ...notStarted },
  takeWork: { title: 'Couldn’t turn it into a thread', detail: AGAIN },
} as const
