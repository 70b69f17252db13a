import type { OutputOf } from '#core/schema.ts'
import type { Party } from '#modules/fields.ts'
import { threadPlaceId } from '#modules/project/place.ts'
import { thread as contract } from '#modules/thread/contract.ts'
import { isSetAside, ThreadControl, type Thread } from '#modules/thread/data.ts'
import { recordsOf } from '../records/records.ts'
import type { Change } from '../server/change.ts'
import type { Store } from '../server/store.ts'
import { asks } from './asks.ts'
import { releaseMessages } from './background-messages.ts'
import { attachedTo } from './bindings.ts'
import { openItem, reopenItem, settleItem } from './inbox.ts'
import { endMerging } from './mirrors.ts'
import { mayAround, mayInScope, type Right } from './scopes.ts'

/** The threads in which a project's work is done. Those of channels are another thing. */
export const workThreads = recordsOf(contract, 'Thread', {
  newestBy: 'updatedAt',
  may: ({ store, userId }, { projectId = '' }, right) => mayDirect(store, userId, projectId, right),
})

/** People who may not ask bots only read what those of a project do. */
export const mayDirect = (store: Store, userId: string, projectId: string, right: Right = 'write'): boolean =>
  mayInScope(store, userId, projectId, right) &&
  (right === 'read' || mayAround(store, userId, projectId, 'can_ask_bots'))

/** What each thread was asked to do. */
export const briefs = (store: Store) => store.table<string>('threadBriefs')

/** The repository in which each thread began, and goes on working when its project gets another. */
export const threadRepositories = (store: Store) => store.table<string>('threadRepositories')

type Started = Pick<Thread, 'projectId' | 'title' | 'requestedBy'> &
  Partial<Thread> & { readonly brief?: string | undefined }

export function startThread(change: Change, { brief, ...fields }: Started): Thread {
  const started = workThreads.make(change, fields, 'started')
  if (brief) briefs(change.store).put(started.id, brief)
  const [primary] = attachedTo(change.store, fields.projectId, 'repository')
  if (primary) threadRepositories(change.store).put(started.id, primary.thingId)
  return started
}

type By = OutputOf<typeof Party>

/** Moves a thread on, and tells the person who asked for it when it is ready or stuck. */
export function moveThread(change: Change, known: Thread, state: Thread['state'], by: By): Thread {
  const { store, now, publish } = change
  const moved: Thread = {
    ...known,
    state,
    stoppedBy: state === 'stopped' ? by : undefined,
    resolvedIdle: undefined,
    asideUntil: undefined,
    backAt: isSetAside(known, Date.parse(now)) ? now : known.backAt,
    updatedAt: now,
  }
  workThreads.rows(store).put(known.id, moved)
  publish(contract, 'moved', { ...moved, from: known.state, by: by.id })
  tellRequester(change, moved, by)
  deliverHeld(change, moved)
  if (state === 'done' || state === 'failed' || state === 'stopped') endMerging(change, known.id, state === 'done')
  return moved
}

/** What was written to a thread while it was set aside reaches it when it is back. */
const deliverHeld = (change: Change, { id, projectId }: Thread) =>
  releaseMessages(change, projectId, { kind: 'thread', id })

function tellRequester(change: Change, { id, projectId, title, state, requestedBy: userId }: Thread, by: By) {
  const about = { userId, key: `thread:${id}`, at: change.now }
  const needsPerson = by.kind !== 'person' && (state === 'ready' || state === 'failed')
  if (!needsPerson) return void settleItem(change, about)
  const kind = state === 'ready' ? 'threadReady' : 'threadStuck'
  openItem(change, { ...about, kind, title, placeId: threadPlaceId(projectId, id), thingId: id })
}

/** Sets a thread aside until a time, or brings it back. */
export function setAside(change: Change, known: Thread, until: string | undefined, by: string): Thread {
  const { store, now, publish } = change
  const changed: Thread = { ...known, asideUntil: until, backAt: until ? known.backAt : now, updatedAt: now }
  workThreads.rows(store).put(known.id, changed)
  publish(contract, 'asideChanged', { ...changed, by })
  if (!until) deliverHeld(change, changed)
  listWishes(change, changed)
  return changed
}

/** What a thread wants of people leaves their lists while it is set aside. */
function listWishes(change: Change, { id, state, requestedBy, asideUntil }: Thread) {
  const wishes = [...asks.rows(change.store).values()]
    .filter(({ askedBy, state: asked }) => askedBy.id === id && asked === 'waiting')
    .map(ask => ({ userId: ask.askedOf, key: `ask:${ask.id}` }))
  if (state === 'ready') wishes.push({ userId: requestedBy, key: `thread:${id}` })
  for (const { userId, key } of wishes) {
    if (userId && asideUntil) settleItem(change, { userId, key, at: change.now })
    else if (userId) reopenItem(change, userId, key)
  }
}

/** What a person may do with a thread now. */
export function controlsOf({ store, now }: Change, userId: string, thread: Thread): ThreadControl[] {
  if (!mayDirect(store, userId, thread.projectId)) return []
  const { moves } = contract.states
  return ThreadControl.options.filter(control => {
    if (control === 'rename') return true
    if (control === 'setAside') return canWait(thread)
    if (control === 'bringBack') return isSetAside(thread, Date.parse(now))
    return isOneOf(moves[control].from, thread.state)
  })
}

export const canWait = ({ state }: Thread) => isOneOf(['working', 'waiting', 'ready'], state)

const isOneOf = (states: readonly string[], state: string) => states.includes(state)
