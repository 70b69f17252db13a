import type { Ask } from '#modules/ask/data.ts'
import type { BackgroundMessage } from '#modules/background-message/data.ts'
import type { Binding } from '#modules/binding/data.ts'
import type { MachineUse } from '#modules/environment/data.ts'
import type { Round } from '#modules/review/data.ts'
import type { TimelineRecord } from '#src/conversation/timeline/timeline-record.ts'

/** Something of a thread that shows between its messages. */
export type ThreadRecordRow = {
  readonly key: string
  readonly kind: 'open-ask' | 'closed-ask' | 'other'
  readonly record: TimelineRecord
  /** An ISO time. */
  readonly at: string
}

type ThreadSources = {
  readonly projectId: string
  readonly threadId: string
  readonly asks: readonly Ask[]
  readonly messages: readonly BackgroundMessage[]
  readonly machineUses: readonly MachineUse[]
  readonly backAt?: string
  /** What is attached to the thread's place. */
  readonly bindings: readonly Binding[]
  readonly rounds: readonly Round[]
}

/** Oldest first. What was read from two places stands once. */
export function threadRecordRows(sources: ThreadSources): readonly ThreadRecordRow[] {
  const { projectId: project, threadId, asks, messages, machineUses, backAt, bindings, rounds } = sources
  const isThread = ({ kind, id }: BackgroundMessage['from']) => kind === 'thread' && id === threadId
  const rowOf = (
    record: Omit<TimelineRecord, 'project'>,
    at: string,
    kind: ThreadRecordRow['kind'] = 'other',
  ): ThreadRecordRow => ({ key: `${record.kind}:${record.id}`, kind, record: { ...record, project }, at })

  const rows = [
    ...asks.map(({ id, placeId, state, createdAt }) =>
      rowOf({ kind: 'ask', id, placeId }, createdAt, state === 'waiting' ? 'open-ask' : 'closed-ask'),
    ),
    ...messages
      .filter(({ from, to }) => isThread(from) || isThread(to))
      .map(({ id, sentAt }) => rowOf({ kind: 'backgroundMessage', id }, sentAt)),
    ...machineUses
      .filter(({ subjectId }) => subjectId === threadId)
      .map(({ id, placeId, at }) => rowOf({ kind: 'machineUse', id, placeId }, at)),
    ...(backAt ? [rowOf({ kind: 'threadBack', id: threadId }, backAt)] : []),
    ...bindings
      .filter(({ kind }) => kind === 'connectorOff')
      .map(({ thingId: id, attachedBy: by, attachedAt }) => rowOf({ kind: 'connectorOff', id, by }, attachedAt)),
    ...rounds
      .filter(round => round.threadId === threadId)
      .map(round => rowOf({ kind: 'review', id: round.id, round }, round.reportedAt)),
  ]
  const byKey = new Map(rows.map(row => [row.key, row]))
  return [...byKey.values()].sort((a, b) => compareText(a.at, b.at) || compareText(a.key, b.key))
}

export const asksFromThread = (threadId: string, asks: readonly Ask[]): readonly Ask[] =>
  asks.filter(({ askedBy }) => askedBy.kind === 'thread' && askedBy.id === threadId)

type Timed = { readonly at?: string }

export type TimelineRun<Message, Row> =
  | { readonly kind: 'chat'; readonly messages: readonly Message[] }
  | { readonly kind: 'records'; readonly rows: readonly Row[] }

/** Puts records between messages by time. Of the same time, the message comes first. */
export function interleaveRecords<Message extends Timed, Row extends Required<Timed>>(
  messages: readonly Message[],
  rows: readonly Row[],
): readonly TimelineRun<Message, Row>[] {
  const runs: TimelineRun<Message, Row>[] = []
  let placed = 0
  const placeMessages = (end: number) => {
    if (end > placed) runs.push({ kind: 'chat', messages: messages.slice(placed, end) })
    placed = end
  }
  const countUntil = (at: string) => {
    let end = placed
    for (let message = messages[end]; message; message = messages[end]) {
      // Without a time, it stays after the one before it.
      if (message.at !== undefined && message.at > at) break
      end += 1
    }
    return end
  }
  for (const row of rows) {
    placeMessages(countUntil(row.at))
    const last = runs.at(-1)
    if (last?.kind === 'records') runs[runs.length - 1] = { kind: 'records', rows: [...last.rows, row] }
    else runs.push({ kind: 'records', rows: [row] })
  }
  placeMessages(messages.length)
  return runs
}

const compareText = (a: string, b: string) => (a < b ? -1 : Number(a > b))
