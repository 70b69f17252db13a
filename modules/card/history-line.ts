import type { Change } from './data.ts'
import { formatDueDate } from './due-date.ts'
import { cardPriorityLabels, cardStateLabels, isCardPriority, isCardState } from './labels.ts'

/** What a screen knows about those who change cards. */
export type Lookups = {
  readonly threadTitle?: (threadId: string) => string | undefined
  readonly whoIs?: (personId: string) => string | undefined
}

export type HistoryLine = { readonly title: string; readonly detail?: string }

/** Who did it: a thread, the project's coordinator or a person. */
export function historyActor({ by, via = '' }: Pick<Change, 'by' | 'via'>, { threadTitle, whoIs }: Lookups): string {
  const [, prefix, id = ''] = /^([^:]+):(.*)$/s.exec(via) ?? []
  if (prefix === 'thread') return threadTitle?.(id) || 'A thread'
  if (prefix === 'coordinator') return 'The project'
  return whoIs?.(by) || 'Someone'
}

/** One line of a card's history, as people read it. */
export function historyLine(change: Change, lookups: Lookups): HistoryLine {
  const { kind, detail = '' } = change
  const title = `${historyActor(change, lookups)} ${deedOf(kind, detail, lookups)}`
  if (kind === 'tagged' && !detail) return { title, detail: 'No tags' }
  return detail && TELLS_DETAIL.has(kind) ? { title, detail } : { title }
}

const TELLS_DETAIL: ReadonlySet<Change['kind']> = new Set([
  'changed',
  'tagged',
  'attachmentAdded',
  'attachmentRemoved',
  'merged',
  'synced',
  'unlinked',
])

const DEEDS = {
  made: 'made the card',
  changed: 'changed it',
  ownerSet: 'changed the owner',
  tagged: 'set the tags',
  blockerAdded: 'added a blocker',
  blockerRemoved: 'removed a blocker',
  attachmentAdded: 'attached a file or output',
  attachmentRemoved: 'removed an attachment',
  commented: 'commented',
  commentEdited: 'edited a comment',
  commentRemoved: 'deleted a comment',
  merged: 'merged a pull request',
  synced: 'synced with external issue',
  unlinked: 'unlinked external issue',
} as const

function deedOf(kind: Change['kind'], detail: string, { threadTitle }: Lookups): string {
  const thread = () => `“${threadTitle?.(detail) || 'a thread'}”`
  switch (kind) {
    case 'moved':
      return `moved it to ${isCardState(detail) ? cardStateLabels[detail] : detail}`
    case 'claimed':
    case 'threadAdded':
      return `put ${thread()} on the card`
    case 'threadRemoved':
      return `took ${thread()} off the card`
    case 'prioritySet':
      return `set priority to ${isCardPriority(detail) ? cardPriorityLabels[detail] : detail}`
    case 'dueDateSet':
      return detail ? `set the due date to ${formatDueDate(detail)}` : 'cleared the due date'
    case 'parentSet':
      return detail ? 'linked a parent issue' : 'cleared the parent issue'
    default:
      return DEEDS[kind]
  }
}
