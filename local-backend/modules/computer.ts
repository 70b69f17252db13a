import { computer } from '#modules/computer/contract.ts'
import type { Call, Computer, Here } from '#modules/computer/data.ts'
import { defineHandlers, type Caller } from '../server/handlers.ts'
import type { Store } from '../server/store.ts'

/** A computer that wasn't heard from for so long is away. */
const AWAY_MS = 45_000

/** A person's own, by the desktop app's id for its install. */
export const computers = (store: Store, userId: string) => store.table<Computer>(`computers ${userId}`)
/** What was asked of a person's computers. */
export const calls = (store: Store, userId: string) => store.table<Call>(`calls ${userId}`)

export const computerModule = defineHandlers(computer, {
  connect({ deviceId, name }, context) {
    const { store, userId, now, emit } = context
    const known = computers(store, userId).get(deviceId)
    const wasHere = known && here(known, now).online
    const dates = { seenAt: now, updatedAt: wasHere && known.name === name ? known.updatedAt : now }
    const fresh = { id: deviceId, ownerId: userId, folders: [], projects: [], createdAt: now }
    const connected = { ...fresh, ...known, name, ...dates }
    computers(store, userId).put(deviceId, connected)
    if (!wasHere) emit('connected', here(connected, now))
    return here(connected, now)
  },

  list: (_, { store, userId, now }) => bySeen(store, userId).map(known => here(known, now)),

  get: ({ deviceId }, context) => here(find(context, deviceId), context.now),

  runHere({ deviceId, projectId, on }, context) {
    const { id } = find(context, deviceId)
    for (const known of bySeen(context.store, context.userId)) {
      // One computer at a time runs a project's threads.
      const runs = known.id === id ? on : !on && known.projects.includes(projectId)
      if (known.projects.includes(projectId) === runs) continue
      const others = known.projects.filter(other => other !== projectId)
      change(context, known, { projects: runs ? [...others, projectId] : others })
    }
    return here(find(context, id), context.now)
  },

  allow({ deviceId, folder }, context) {
    const known = find(context, deviceId)
    if (known.folders.includes(folder)) return here(known, context.now)
    return change(context, known, { folders: [...known.folders, folder] })
  },

  forget({ deviceId, folder }, context) {
    const known = find(context, deviceId)
    if (!known.folders.includes(folder)) return here(known, context.now)
    return change(context, known, { folders: known.folders.filter(other => other !== folder) })
  },

  ask(input, { store, userId, now, newId, emit }) {
    const call = { ...input, id: newId(), state: 'waiting' as const, createdAt: now, updatedAt: now }
    calls(store, userId).put(call.id, call)
    emit('called', { ownerId: userId, deviceId: call.deviceId, call })
    return call
  },

  cancel({ reason = 'It was cancelled.', ...which }, { store, userId, now, emit }) {
    const { id, sessionId, deviceId } = which
    const isNamed = id !== undefined || sessionId !== undefined || deviceId !== undefined
    const meant = (call: Call) =>
      (id === undefined || call.id === id) &&
      (sessionId === undefined || call.sessionId === sessionId) &&
      (deviceId === undefined || call.deviceId === deviceId)
    const open = [...calls(store, userId).values()].filter(call => isNamed && call.state !== 'done' && meant(call))
    for (const call of open) {
      calls(store, userId).put(call.id, { ...call, state: 'done', outcome: { error: reason }, updatedAt: now })
    }
    const cancelled = open.map(call => call.id)
    if (cancelled.length > 0) emit('cancelled', { ownerId: userId, deviceId, ids: cancelled })
    return { cancelled }
  },

  waiting({ deviceId }, context) {
    const { id, folders } = find(context, deviceId)
    const waiting = [...calls(context.store, context.userId).values()].filter(call => call.state === 'waiting')
    return { folders, calls: waiting.filter(call => !call.deviceId || call.deviceId === id) }
  },

  begin({ id }, context) {
    const call = findCall(context, id)
    if (call.state !== 'waiting') throw context.refuse('NOT_WAITING')
    return changeCall(context, call, { state: 'taken' })
  },

  answer({ id, outcome }, context) {
    const call = findCall(context, id)
    return call.state === 'done' ? call : changeCall(context, call, { state: 'done', outcome })
  },

  result: ({ id }, context) => findCall(context, id),
})

const here = (known: Computer, now: string): Here => ({
  ...known,
  online: Date.parse(now) - Date.parse(known.seenAt) <= AWAY_MS,
})

const bySeen = (store: Store, userId: string) =>
  [...computers(store, userId).values()].sort((a, b) => (a.seenAt < b.seenAt ? 1 : -1))

/** The computer with this id, or the one that was seen last. */
function find({ store, userId, refuse }: Caller, deviceId: string | undefined): Computer {
  const known = deviceId === undefined ? bySeen(store, userId)[0] : computers(store, userId).get(deviceId)
  if (!known) throw refuse('NOT_FOUND')
  return known
}

function change({ store, userId, now, publish }: Caller, known: Computer, fields: Partial<Computer>): Here {
  const changed = { ...known, ...fields, updatedAt: now }
  computers(store, userId).put(known.id, changed)
  publish(computer, 'changed', here(changed, now))
  return here(changed, now)
}

function findCall({ store, userId, refuse }: Caller, id: string): Call {
  const call = calls(store, userId).get(id)
  if (!call) throw refuse('NOT_FOUND')
  return call
}

function changeCall({ store, userId, now }: Caller, call: Call, fields: Partial<Call>): Call {
  const changed = { ...call, ...fields, updatedAt: now }
  calls(store, userId).put(call.id, changed)
  return changed
}
