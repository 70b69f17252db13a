import type { Ask } from '#modules/ask/data.ts'
import { isSetAside, type Thread } from '#modules/thread/data.ts'

type Waiting = Pick<Ask, 'state' | 'placeId' | 'alsoIn' | 'askedOf'>

export const waitingOnViewer = ({ askedOf }: Pick<Ask, 'askedOf'>, viewerId: string | undefined): boolean =>
  askedOf === undefined || askedOf === viewerId

type Counted = Pick<Thread, 'id' | 'state' | 'asideUntil'>

/** How much of a project waits for the viewer: questions, and threads that failed. What is set aside doesn't count. */
export function waitingCount(
  asks: readonly (Waiting & Pick<Ask, 'askedBy'>)[],
  threads: readonly Counted[],
  viewerId: string | undefined,
  now: number,
): number {
  const aside = new Set(threads.filter(thread => isSetAside(thread, now)).map(({ id }) => id))
  const isAside = ({ askedBy }: Pick<Ask, 'askedBy'>) => askedBy.kind === 'thread' && aside.has(askedBy.id)
  const waiting = asks.filter(ask => ask.state === 'waiting' && waitingOnViewer(ask, viewerId) && !isAside(ask))
  return waiting.length + threads.filter(({ id, state }) => state === 'failed' && !aside.has(id)).length
}

type WaitingOnOptions = {
  readonly viewerId: string | undefined
  readonly canEdit: boolean
  readonly nameOf: (personId: string) => string | undefined
}

/** Says for whom a thread waits, when that isn't the viewer. */
export function waitingOnText(
  asks: readonly Waiting[],
  threadPlace: string,
  { viewerId, canEdit, nameOf }: WaitingOnOptions,
): string | undefined {
  const waiting = asks.filter(
    ({ state, placeId, alsoIn }) => state === 'waiting' && (placeId === threadPlace || alsoIn === threadPlace),
  )
  if (waiting.length === 0 || waiting.some(ask => waitingOnViewer(ask, viewerId))) return undefined
  const names = [...new Set(waiting.map(({ askedOf }) => (askedOf && nameOf(askedOf)) || 'someone else'))]
  const last = names.pop()
  const all = names.length > 0 ? `${names.join(', ')} or ${last}` : last
  return `Waiting on ${all}.${canEdit ? ' You can answer too.' : ''}`
}

export type FailingSource = 'threads' | 'waiting'

type Read = { readonly status: string; readonly data?: unknown }

/** Which of a project's reads failed. What is still held from an earlier read counts as read. */
export const failingSources = (threadsFailed: boolean, waitingReads: readonly Read[]): readonly FailingSource[] => [
  ...(threadsFailed ? (['threads'] as const) : []),
  ...(waitingReads.some(({ status, data }) => status === 'error' && data === undefined) ? (['waiting'] as const) : []),
]
