import { recordsSpec } from '#core/records-spec.ts'
import { shownAtOnce } from '../shown-at-once.ts'
import { thread } from './contract.ts'
import type { Thread } from './data.ts'

const changes = shownAtOnce<'Thread', Thread>('Thread')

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
