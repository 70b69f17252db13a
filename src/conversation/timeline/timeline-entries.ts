import type { Ask } from '#modules/ask/data.ts'
import type { BackgroundMessage } from '#modules/background-message/data.ts'
import type { Mirror } from '#modules/mirror/data.ts'
import type { Thread } from '#modules/thread/data.ts'
import type { Firing } from '#modules/trigger/data.ts'
import { linkedRowKey, mirrorPauseKeys, unlinkedRowKey } from './mirror-keys.ts'
import type { TimelineEntry } from './timeline-record.ts'

type EntryName = Pick<TimelineEntry, 'kind' | 'id'>

/** What a project's timeline shows beside its messages, oldest first. */
export function timelineRowKeys(
  asks: readonly Ask[],
  messages: readonly BackgroundMessage[],
  exclude: readonly EntryName[] = [],
  firings: readonly Firing[] = [],
  mirror?: Mirror,
): readonly TimelineEntry[] {
  const entries = [
    ...asks.map(askEntry),
    ...messages.filter(isOfThread).map(({ id, sentAt }) => entryOf('backgroundMessage', id, sentAt)),
    ...firings.filter(isFailedRun).map(({ id, at }) => entryOf('failedRun', id, at)),
    ...(mirror ? mirrorEntries(mirror) : []),
  ]
  const byName = new Map(entries.map(entry => [nameOf(entry), entry]))
  for (const entry of exclude) byName.delete(nameOf(entry))
  return [...byName.values()].sort(byTime)
}

/** The questions that bots have asked in a channel or direct chat. */
export const askEntries = (asks: readonly Ask[]): readonly TimelineEntry[] =>
  asks.filter(({ askedBy }) => askedBy.kind === 'bot').map(askEntry)

/** When threads came back from being set aside. */
export const threadBackEntries = (
  rows: readonly { readonly id: string; readonly record: Thread }[],
): readonly Pick<TimelineEntry, 'id' | 'at'>[] =>
  rows
    .flatMap(({ id, record: { backAt } }) => (backAt === undefined ? [] : [{ id, at: Date.parse(backAt) }]))
    .filter(({ at }) => !Number.isNaN(at))
    .sort(byTime)

/** A schedule that didn't run, which nobody would notice otherwise. */
export const isFailedRun = ({ kind, outcome }: Firing): boolean => kind === 'schedule' && outcome === 'failed'

const entryOf = (kind: TimelineEntry['kind'], id: string, time: string): TimelineEntry => ({
  kind,
  id,
  at: Date.parse(time),
})
const askEntry = ({ id, placeId, createdAt }: Ask) => ({ ...entryOf('ask', id, createdAt), placeId })

const isOfThread = ({ from, to }: BackgroundMessage) => from.kind === 'thread' || to.kind === 'thread'

function mirrorEntries(mirror: Mirror): readonly TimelineEntry[] {
  const { state, createdAt, updatedAt } = mirror
  const later = [...(state === 'closed' ? [unlinkedRowKey(mirror)] : []), ...mirrorPauseKeys(mirror)]
  return [
    entryOf('mirrorRow', linkedRowKey(mirror), createdAt),
    ...later.map(key => entryOf('mirrorRow', key, updatedAt)),
  ]
}

const nameOf = ({ kind, id }: EntryName) => `${kind}:${id}`
const byTime = (a: Pick<TimelineEntry, 'id' | 'at'>, b: Pick<TimelineEntry, 'id' | 'at'>) =>
  a.at - b.at || a.id.localeCompare(b.id)
