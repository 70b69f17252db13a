import { presence } from '#modules/presence/contract.ts'
import { nameOf } from '../people/accounts.ts'
import { isBlocked } from '../people/blocks.ts'
import {
  anchors,
  cursors,
  endTyping,
  leases,
  liveIn,
  noteSeen,
  staysIn,
  statusOf,
  typings,
} from '../places/presence.ts'
import { seesPresence } from '../places/reach.ts'
import { checkScope, seesScope } from '../places/scopes.ts'
import { timeAfter } from '../server/fields.ts'
import { defineHandlers, type Caller } from '../server/handlers.ts'

/** Two missed heartbeats and a little more. */
const LEASE_MS = 70_000
const TYPING_MS = 6000
const CURSOR_MS = 15_000
const ANCHOR_MS = 30_000

export const presenceModule = defineHandlers(presence, {
  heartbeat({ scopeId, session, idle }, context) {
    const { store, userId, now } = context
    const expiresAt = timeAfter(now, LEASE_MS)
    const lease = { scopeId, userId, idle, expiresAt }
    const status = changeLeases(context, scopeId, () => leases(store).put(`${scopeId} ${userId} ${session}`, lease))
    noteSeen(context, userId)
    return { ...status, expiresAt }
  },

  goOffline: ({ scopeId, session }, context) =>
    changeLeases(context, scopeId, () => leases(context.store).remove(`${scopeId} ${context.userId} ${session}`)),

  type({ scopeId }, context) {
    checkScope(context, scopeId, 'talk')
    const { store, userId, now, emit } = context
    // Others read it under the caller's own name, whatever the input says.
    const typing = { scopeId, userId, name: nameOf(store, userId), expiresAt: timeAfter(now, TYPING_MS) }
    typings(store).put(`${scopeId} ${userId}`, typing)
    emit('typingChanged', { ...typing, typing: true })
    return typing
  },

  stopTyping({ scopeId }, context) {
    checkScope(context, scopeId)
    endTyping(context, scopeId, context.userId)
    return { scopeId, userId: context.userId, typing: false as const }
  },

  moveCursor(input, context) {
    const { scopeId, connectionId } = input
    checkScope(context, scopeId, 'talk')
    const { store, userId, now, emit } = context
    const cursor = { ...input, userId, expiresAt: timeAfter(now, CURSOR_MS) }
    cursors(store).put(`${scopeId} ${connectionId}`, cursor)
    emit('cursorMoved', cursor)
    return cursor
  },

  leaveCursor({ scopeId, connectionId }, context) {
    checkScope(context, scopeId)
    const { store, userId, emit } = context
    const key = `${scopeId} ${connectionId}`
    const cleared = cursors(store).get(key)?.userId === userId
    if (cleared) {
      cursors(store).remove(key)
      emit('cursorLeft', { scopeId, connectionId })
    }
    return { scopeId, connectionId, cleared }
  },

  setAnchor({ scopeId, botKey: id, name, target, ttlMs = ANCHOR_MS }, context) {
    checkScope(context, scopeId, 'talk')
    const { store, now, emit } = context
    const anchor = { scopeId, id, name, target, expiresAt: timeAfter(now, ttlMs) }
    anchors(store).put(`${scopeId} ${id}`, anchor)
    emit('anchorChanged', anchor)
    return anchor
  },

  clearAnchor({ scopeId, botKey: id }, context) {
    checkScope(context, scopeId)
    const { store, emit } = context
    const cleared = anchors(store).get(`${scopeId} ${id}`) !== undefined
    anchors(store).remove(`${scopeId} ${id}`)
    if (cleared) emit('anchorCleared', { scopeId, id })
    return { scopeId, id, cleared }
  },

  snapshot({ scopeId }, context) {
    checkScope(context, scopeId)
    const { store, now } = context
    const around = [...staysIn(store).keys()].filter(userId => seesScope(store, userId, scopeId))
    const people = new Set([...liveIn(leases(store), scopeId, now).map(({ userId }) => userId), ...around])
    const isShown = (userId: string) =>
      !isBlocked(store, userId, context.userId) && seesPresence(store, context.userId, userId)
    return {
      scopeId,
      online: Array.from(people, userId => statusOf(context, scopeId, userId)).flatMap(({ userId, online, idle }) =>
        online && isShown(userId) ? { userId, idle } : [],
      ),
      typing: liveIn(typings(store), scopeId, now),
      cursors: liveIn(cursors(store), scopeId, now),
      anchors: liveIn(anchors(store), scopeId, now),
    }
  },
})

/** Most heartbeats are no news, and reach nobody. */
function changeLeases(context: Caller<never>, scopeId: string, work: () => void) {
  checkScope(context, scopeId)
  const before = statusOf(context, scopeId, context.userId)
  work()
  const status = statusOf(context, scopeId, context.userId)
  if (status.online !== before.online || status.idle !== before.idle) {
    context.publish(presence, 'statusChanged', status)
  }
  return status
}
