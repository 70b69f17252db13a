import type { CommandSpec, StatesSpec } from '#core/contract.ts'
import { offeredAs } from '../offered.ts'
import { changing } from './command-parts.ts'
import { threadStates } from './data.ts'

export const states = {
  record: 'Thread',
  field: 'state',
  list: threadStates,
  initial: 'working',
  moves: {
    ask: { from: ['working'], to: 'waiting' },
    answer: { from: ['waiting'], to: 'working' },
    markReady: { from: ['working'], to: 'ready' },
    restart: { from: ['working'], to: 'working' },
    finish: { from: ['working', 'waiting', 'ready', 'failed'], to: 'done' },
    fail: { from: ['working', 'waiting', 'ready'], to: 'failed' },
    stop: { from: ['working', 'waiting', 'ready'], to: 'stopped' },
    reopen: { from: ['ready', 'done', 'failed', 'stopped'], to: 'working' },
  },
} as const satisfies StatesSpec

const move = <Name extends keyof typeof states.moves>(name: Name) =>
  ({ ...changing, move: name, emits: ['moved'] }) as const

/** How work begins and waits. */
export const workMoves = {
  ask: {
    ...offeredAs('Asked a question', 'Asking a question'),
    ...move('ask'),
    description: 'Ask the person a question. The thread waits on them until they answer.',
    consequence: null,
  },
  answer: {
    ...move('answer'),
    description: 'Answer the question a thread asked. It goes back to working.',
    consequence: 'Answers this thread’s question as you',
    tool: { reason: 'The thread is waiting on a person, so the answer comes from that person, not from a bot' },
    cli: true,
  },
  markReady: {
    ...offeredAs('Marked the work ready', 'Marking the work ready'),
    ...move('markReady'),
    description: 'Mark a working thread as ready for review.',
    consequence: null,
  },
  restart: {
    ...offeredAs('Restarted a thread', 'Restarting a thread'),
    ...move('restart'),
    description:
      'Start a working thread’s run again from where its record stands, with its chat and branch kept. It stays working.',
    consequence: null,
    emits: ['restarted'],
  },
} as const satisfies Record<string, CommandSpec>

/** How it ends, and begins again. */
export const endMoves = {
  finish: {
    ...offeredAs('Finished the thread', 'Finishing the thread'),
    ...move('finish'),
    description: 'Finish a thread. It counts as done.',
    consequence: null,
  },
  fail: {
    ...offeredAs('Marked the work as failed', 'Marking the work as failed'),
    ...move('fail'),
    description: 'Mark a thread as failed, when its work can’t be done.',
    consequence: null,
  },
  stop: {
    ...offeredAs('Stopped a thread', 'Stopping a thread'),
    ...move('stop'),
    description: 'Stop a thread before its work is done.',
    consequence: 'Stops this thread',
  },
  reopen: {
    ...offeredAs('Reopened a thread', 'Reopening a thread'),
    ...move('reopen'),
    description: 'Open a thread again, from review or after it was done, failed or stopped. It goes back to working.',
    consequence: null,
  },
} as const satisfies Record<string, CommandSpec>
