import type { Thread } from '#modules/thread/data.ts'
import { cutText } from '#src/lib/cut-text.ts'

export type ThreadMove = 'open' | 'rename' | 'fork' | 'setAside' | 'stop' | 'reopen' | 'finish' | 'remove'

const labels: Readonly<Record<ThreadMove, string>> = {
  open: 'Open',
  rename: 'Rename',
  fork: 'Fork',
  setAside: 'Set aside',
  stop: 'Stop',
  reopen: 'Reopen',
  finish: 'Resolve',
  remove: 'Delete',
}

/** Such a thread has to be stopped before it can be removed. */
export const isGoing = (state: Thread['state'] | undefined): boolean =>
  state === 'working' || state === 'waiting' || state === 'ready'

/** What a thread's menu offers. The state is unknown of a thread that is gone. */
export function threadMoves(state: Thread['state'] | undefined) {
  const isFinished = state !== undefined && !isGoing(state)
  const moves: readonly ThreadMove[] = [
    'open',
    'rename',
    'fork',
    ...(isGoing(state) ? (['setAside', 'stop'] as const) : []),
    isFinished ? 'reopen' : 'finish',
    'remove',
  ]
  return moves.map(move => ({ move, label: labels[move] }))
}

const MAX_TITLE = 200
const FORK = ' (fork)'

export const titleOfFork = (title: string): string => title.slice(0, MAX_TITLE - FORK.length) + FORK

const MAX_BRIEF = 20_000

export type CardToStart = {
  readonly id: string
  readonly title: string
  readonly intent?: string
  readonly body?: string
}

/** What a thread is told that works on a card. */
export function cardBrief({ id, title, intent = '', body = '' }: CardToStart): string {
  const paragraphs = [
    `Work on card "${title}" (card id: ${id}). Keep this card updated as you work.`,
    intent.trim() && `Aim: ${intent.trim()}`,
    body.trim(),
  ]
  return cutText(paragraphs.filter(Boolean).join('\n\n'), MAX_BRIEF)
}
