import { recordsSpec, type OptimisticRows } from '#core/records-spec.ts'
import { thread } from './contract.ts'
import type { Thread } from './data.ts'

type Collections = Readonly<Record<string, OptimisticRows>>

/** Answers the thread, and shows it changed at once when the page has it. */
const changes = <Input extends { readonly id: string }>(edit: (draft: Thread, input: Input) => void) =>
  ({
    answers: 'Thread',
    optimistic: (input: Input, { Thread }: Collections) => Thread?.update(input.id, row => edit(row as Thread, input)), // a collection holds its own record
  }) as const

const movesTo = (state: Thread['state']) => changes(draft => void (draft.state = state))

const answersThread = { answers: 'Thread' } as const

const happenings = ['started', 'renamed', 'moved', 'restarted', 'touched', 'asideChanged', 'workStarted'] as const
const events = [...happenings, 'removed'] as const
const commands = [
  'rename',
  'ask',
  'answer',
  'markReady',
  'restart',
  'finish',
  'fail',
  'stop',
  'reopen',
  'setAside',
  'bringBack',
  'remove',
] as const

export const threadRecords = recordsSpec(thread, {
  records: {
    Thread: {
      key: 'id',
      version: 'updatedAt',
      reads: { get: { id: 'id' }, list: { projectId: 'projectId' } },
      upserts: happenings,
      removes: ['removed'],
    },
  },
  commands: {
    start: answersThread,
    rename: changes((draft, { title }) => void (draft.title = title)),
    takeWork: answersThread,
    ask: answersThread,
    answer: answersThread,
    markReady: movesTo('ready'),
    restart: answersThread,
    finish: movesTo('done'),
    fail: answersThread,
    stop: movesTo('stopped'),
    reopen: movesTo('working'),
    setAside: changes((draft, { until }) => void (draft.asideUntil = until)),
    bringBack: changes(draft => {
      delete draft.asideUntil
    }),
    remove: {},
  },
  views: {
    view: { events, commands },
    list: { events, commands: [...commands, 'start', 'takeWork'] },
  },
})
