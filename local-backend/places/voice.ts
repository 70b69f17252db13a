import { voice as contract } from '#modules/voice/contract.ts'
import type {
  VoiceModerationState,
  VoiceParticipant,
  VoiceRing,
  VoiceSfuSession,
  VoiceUsage,
} from '#modules/voice/data.ts'
import { isBlocked } from '../people/blocks.ts'
import type { Change } from '../server/change.ts'
import type { Store } from '../server/store.ts'
import { say } from './messages.ts'
import { voiceCapOf } from './operations.ts'
import { seenPlace } from './places.ts'

/** Clients renew their lease every 20 seconds. */
const LEASE_MS = 60_000
/** Callers give up after half a minute. */
const RING_MS = 45_000
const HOUR_MS = 3_600_000
const NEAR = 0.8

/** By the participant's session. */
export const participants = (store: Store, scopeId: string) => store.table<VoiceParticipant>(`voice ${scopeId}`)
/** Sessions that were left or closed don't come back. */
export const endedSessions = (store: Store) => store.table<true>('voiceEnded')
/** Sessions on the voice server, by their id. */
export const sfuSessions = (store: Store) => store.table<VoiceSfuSession>('voiceSfuSessions')
const moderations = (store: Store, scopeId: string) => store.table<VoiceModerationState>(`voiceModeration ${scopeId}`)
type Ring = VoiceRing & { readonly declinedBy?: readonly string[] }
const rings = (store: Store) => store.table<Ring>('voiceRings')
/** Milliseconds by scope and month. */
const spent = (store: Store) => store.table<number>('voiceTime')

/** A direct chat is its own room; the others are channels of the server. */
export const placeOfRoom = (scopeId: string, roomId: string): string =>
  scopeId.startsWith('dm:') ? scopeId : `channel:${roomId}`

type Now = Pick<Change, 'store' | 'now'>

/** Who is there, without those who silently went away. */
export const inVoice = ({ store, now }: Now, scopeId: string, roomId?: string): VoiceParticipant[] =>
  [...participants(store, scopeId).values()].filter(
    ({ until, ...there }) => until > Date.parse(now) && (roomId === undefined || there.roomId === roomId),
  )

export const moderationOf = ({ store }: Now, scopeId: string, userId: string): VoiceModerationState =>
  moderations(store, scopeId).get(userId) ?? { scopeId, userId, serverMuted: false, serverDeafened: false, move: null }

export function moderate(
  change: Change,
  known: VoiceModerationState,
  fields: Partial<VoiceModerationState>,
): VoiceModerationState {
  const next = { ...known, ...fields }
  moderations(change.store, next.scopeId).put(next.userId, next)
  change.publish(contract, 'moderationChanged', next)
  return next
}

/** Lets somebody be in a room for another minute, and counts the time since they were last heard of. */
export function stayInVoice(change: Change, scopeId: string, there: Omit<VoiceParticipant, 'until'>): VoiceParticipant {
  const { store, now, publish } = change
  const table = participants(store, scopeId)
  const before = table.get(there.sessionId)
  const at = Date.parse(now)
  const participant = { ...there, until: at + LEASE_MS }
  // Somebody with many sessions is still one person.
  const theirs = inVoice(change, scopeId).filter(({ userId }) => userId === there.userId)
  if (theirs.length > 0) {
    const month = `${scopeId} ${now.slice(0, 7)}`
    const heardUntil = theirs.reduce((last, { until }) => Math.max(last, until), 0)
    spent(store).put(month, (spent(store).get(month) ?? 0) + at - (heardUntil - LEASE_MS))
  }
  table.put(there.sessionId, participant)
  const { until: _, ...was } = before ?? { until: 0 }
  if (JSON.stringify(was) !== JSON.stringify(there)) {
    for (const roomId of new Set([before?.roomId, there.roomId])) {
      if (roomId) publish(contract, 'rosterChanged', { scopeId, roomId })
    }
  }
  return participant
}

/** Ends a session for good. Answers whether it was still on. */
export function endSession(change: Change, scopeId: string, sessionId: string): boolean {
  const { store, publish } = change
  const known = participants(store, scopeId).get(sessionId)
  endedSessions(store).put(`${scopeId} ${sessionId}`, true)
  // Anybody may name somebody else's session in a room of their own.
  if (sfuSessions(store).get(sessionId)?.scopeId === scopeId) sfuSessions(store).remove(sessionId)
  if (!known) return false
  participants(store, scopeId).remove(sessionId)
  publish(contract, 'rosterChanged', { scopeId, roomId: known.roomId })
  const isGone = inVoice(change, scopeId, known.roomId).every(({ userId }) => userId !== known.userId)
  if (isGone && ringIn(change, scopeId, known.roomId)?.by === known.userId) missRing(change, scopeId, known.roomId)
  return true
}

/** Ends the ring of a person who has given up, and notes the missed call in their direct chat. */
export function missRing(change: Change, scopeId: string, roomId: string) {
  const ring = ringIn(change, scopeId, roomId)
  setRing(change, scopeId, roomId, null)
  const place = ring && seenPlace(change.store, ring.by, roomId)
  if (place && 'chat' in place) say(change, place, ring.by, { kind: 'text', text: 'Missed call' })
}

export function ringIn({ store, now }: Now, scopeId: string, roomId: string): Ring | null {
  const ring = rings(store).get(`${scopeId} ${roomId}`)
  return ring && ring.at + RING_MS > Date.parse(now) ? ring : null
}

/** In a group, who is blocked doesn't ring for who blocks them. */
export const hearsRing = (store: Store, userId: string, { by, declinedBy }: Pick<Ring, 'by' | 'declinedBy'>): boolean =>
  !isBlocked(store, userId, by) && !declinedBy?.includes(userId)

/** It goes on for the others of a group. */
export function declineRing(change: Change, known: Ring, userId: string) {
  const { store } = change
  const { scopeId, roomId, by, declinedBy = [] } = known
  const ring = { ...known, declinedBy: [...declinedBy, userId] }
  const place = seenPlace(store, by, roomId)
  const isHeard =
    place &&
    'chat' in place &&
    place.chat.members.some(({ id, kind }) => kind === 'person' && id !== by && hearsRing(store, id, ring))
  setRing(change, scopeId, roomId, isHeard ? ring : null)
}

export function setRing({ store, publish }: Change, scopeId: string, roomId: string, ring: Ring | null) {
  const key = `${scopeId} ${roomId}`
  if (ring) rings(store).put(key, ring)
  else rings(store).remove(key)
  publish(contract, 'ringChanged', { scopeId, roomId, ring })
}

/** A call may ask for a lower limit than the scope's own, never for a higher one. */
export function voiceUsage({ store, now }: Now, scopeId: string, wantedHours = Infinity): VoiceUsage {
  const capHours = Math.min(wantedHours, voiceCapOf(store, scopeId))
  const hours = (spent(store).get(`${scopeId} ${now.slice(0, 7)}`) ?? 0) / HOUR_MS
  const usedHours = Math.round(hours * 10) / 10
  return { scopeId, near: hours >= capHours * NEAR, over: hours >= capHours, usedHours, capHours }
}
