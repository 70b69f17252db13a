import { lookUp } from '#src/lib/look-up.ts'
import type { ThreadLinkRow } from '#src/places/projects/use-thread-rows.ts'

/** What threads need, in the order in which a person looks at them. */
export const workGroupOrder = ['Ready for review', 'Waiting on you', 'Working', 'Landing', 'Idle', 'Resolved'] as const
export type WorkGroup = (typeof workGroupOrder)[number]

export type ThreadPull = {
  readonly id?: string
  readonly number: number
  /** Its full name, such as "owner/web". */
  readonly repository?: string
  readonly title: string
  /** The one that it merges. */
  readonly branch?: string
  readonly url: string
  readonly state: 'open' | 'merged' | 'closed'
  /** How far it is, such as "Merged". */
  readonly word: string
  readonly autoMerge?: true
  readonly approved?: true
}

/** A thread with what the project knows of it. */
export type EngineThread = ThreadLinkRow & {
  /** The title of the card that it works on. */
  readonly card?: string
  readonly pulls?: readonly ThreadPull[]
  /** Says for whom it waits, when it isn't the viewer. */
  readonly waitingOn?: string
}

/** A thread that opens beside the project's chat. */
export type ChatTarget = {
  readonly id: string
  readonly name: string
  readonly url: string
  readonly kind: 'thread'
}

export type PullChip = {
  readonly id: string
  readonly label: string
  readonly title?: string
  readonly word: string
  readonly status: ThreadPull['state']
  readonly url?: string
}

/** A thread as lists show it. */
export type WorkRow = {
  readonly id: string
  readonly title: string
  readonly state: WorkGroup
  readonly status?: string
  readonly last?: string
  /** In epoch milliseconds. */
  readonly at: number
  readonly chat: ChatTarget
  readonly unread: boolean
  readonly files: number
  readonly card?: string
  readonly pinned: boolean
  readonly pulls: readonly PullChip[]
}

const groupOfState = {
  working: 'Working',
  waiting: 'Waiting on you',
  ready: 'Ready for review',
  done: 'Resolved',
  failed: 'Waiting on you',
  stopped: 'Idle',
} as const satisfies Record<EngineThread['state'], WorkGroup>

/** Sorted by what they need. Threads of one group keep their order. */
export const toWorkRows = (threads: readonly EngineThread[]): readonly WorkRow[] =>
  threads.map(toWorkRow).sort((a, b) => workGroupOrder.indexOf(a.state) - workGroupOrder.indexOf(b.state))

function toWorkRow(thread: EngineThread): WorkRow {
  const { id, title, url, updatedAt, card, pulls = [] } = thread
  const status = statusOf(thread)
  const last = thread.waitingOn ?? thread.back ?? thread.idle
  return {
    id,
    title: tidyWorkTitle(title),
    state: groupOf(thread),
    ...(status && { status }),
    ...(last && { last }),
    at: updatedAt,
    chat: { id, name: title, url, kind: 'thread' },
    unread: false,
    files: 0,
    ...(card && { card }),
    pinned: false,
    pulls: pulls.map((pull, at) => toChip(pull, pull.id ?? `pr:${id}:${at}`, pulls.length > 1)),
  }
}

function groupOf(thread: EngineThread): WorkGroup {
  if (thread.back) return 'Idle'
  if (isLanding(thread)) return 'Landing'
  if (thread.idle) return 'Resolved'
  if (thread.state === 'waiting' && thread.waitingOn) return 'Working'
  return groupOfState[thread.state]
}

function statusOf(thread: EngineThread): string | undefined {
  if (thread.state === 'failed') return 'Failed'
  if (thread.state === 'ready') return 'Ready for review'
  if (thread.back) return 'Set aside'
  if (thread.state === 'working' && openPulls(thread).length > 0) return 'In review'
  return thread.note
}

/** Nothing but time stands between the work and the repository. */
function isLanding(thread: EngineThread): boolean {
  const open = openPulls(thread)
  const isGoing = thread.state === 'working' || thread.state === 'ready'
  return isGoing && open.length > 0 && open.every(({ autoMerge, approved }) => autoMerge || approved)
}

const openPulls = ({ pulls = [] }: EngineThread) => pulls.filter(({ state }) => state === 'open')

function toChip({ number, repository, title, word, state, url }: ThreadPull, id: string, isOneOfMany: boolean) {
  return { id, label: pullLabel(number, repository, isOneOfMany), title, word, status: state, url }
}

/** Such as "#12". Among several of a thread it says in which repository. */
export const pullLabel = (number: number, repository: string | undefined, isOneOfMany: boolean): string =>
  `${isOneOfMany && repository ? `${shortRepositoryName(repository)} ` : ''}#${number}`

/** Without its owner. */
export const shortRepositoryName = (fullName: string): string => fullName.slice(fullName.lastIndexOf('/') + 1)

/** Bots like to say twice what a title is about: "fix: fix: login page". The name is the project's, if that is known. */
export function tidyWorkTitle(title: string, name?: string): string {
  const pieces = title.split(/:(?=\s)/).flatMap(piece => piece.trim() || [])
  const isRepeat = (first: string) =>
    [pieces[1], name].some(other => other !== undefined && other.toLowerCase() === first.toLowerCase())
  while (pieces.length > 1 && pieces[0] !== undefined && isRepeat(pieces[0])) pieces.shift()
  const tidy = pieces.join(': ')
  return tidy ? tidy.charAt(0).toUpperCase() + tidy.slice(1) : title
}

const statusWords: Readonly<Record<string, string>> = {
  open: 'Open',
  in_progress: 'In progress',
  blocked: 'Blocked',
  done: 'Done',
  pending: 'Waiting on you',
  answered: 'Answered',
  merged: 'Merged · not released',
  closed: 'Closed',
  passed: 'Pass reported',
  failed: 'Failed',
  completed: 'Completed · not released',
  released: 'Release reported',
  working: 'Working',
  waiting: 'Waiting',
  error: 'Needs attention',
  idle: 'No current task',
  paused: 'Paused',
}

/** A word for the state of a card, a pull request, a check or a release. */
export const workStatusWord = (key: string): string => lookUp(statusWords, key) ?? key
