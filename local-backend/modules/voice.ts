import { voice } from '#modules/voice/contract.ts'
import type { VoiceParticipant, VoiceTracks } from '#modules/voice/data.ts'
import { accounts, shownName } from '../people/accounts.ts'
import { recordActivity } from '../places/messages.ts'
import { homes, seenPlace } from '../places/places.ts'
import { checkScope, maySpeak, seesScope, type Right } from '../places/scopes.ts'
import {
  declineRing,
  endedSessions,
  endSession,
  hearsRing,
  inVoice,
  missRing,
  moderate,
  moderationOf,
  participants,
  placeOfRoom,
  ringIn,
  setRing,
  sfuSessions,
  stayInVoice,
  voiceUsage,
} from '../places/voice.ts'
import { notAllowed, Refusal } from '../server/endpoint.ts'
import { givenFields } from '../server/fields.ts'
import { defineHandlers, type Caller } from '../server/handlers.ts'
import type { Store } from '../server/store.ts'

const silent = { muted: false, deafened: false, speaking: false, screenSharing: false }

export const voiceModule = defineHandlers(voice, {
  join({ scopeId, roomId, sessionId, name, ...media }, context) {
    const { store, userId, refuse } = context
    checkRoom(context, scopeId, roomId, 'talk')
    if (endedSessions(store).get(`${scopeId} ${sessionId}`)) throw refuse('SESSION_ENDED')
    const before = participants(store, scopeId).get(sessionId)
    const connected = sfuSessions(store).get(sessionId)
    const owner = before ?? (connected?.scopeId === scopeId ? connected : undefined)
    if (owner && owner.userId !== userId) throw notAllowed()
    const { serverMuted, serverDeafened } = moderationOf(context, scopeId, userId)
    const account = accounts(store).get(userId)
    const there = stayInVoice(context, scopeId, {
      ...silent,
      ...before,
      ...givenFields(media),
      userId,
      sessionId,
      roomId,
      // Nobody speaks under somebody else's name.
      name: account ? shownName(account) : (name ?? userId),
      serverMuted,
      serverDeafened,
      listening: isListening(media.tracks, before),
    })
    const ring = ringIn(context, scopeId, roomId)
    if (ring && ring.by !== userId) setRing(context, scopeId, roomId, null)
    return there
  },

  leave({ scopeId, sessionId }, context) {
    const known = participants(context.store, scopeId).get(sessionId)
    const left = known?.userId === context.userId && endSession(context, scopeId, sessionId)
    return { scopeId, sessionId, left }
  },

  updateMedia({ scopeId, sessionId, ...media }, context) {
    const { userId, refuse, emit } = context
    const known = inVoice(context, scopeId).find(there => there.sessionId === sessionId && there.userId === userId)
    if (!known) throw refuse('NOT_FOUND')
    checkRoom(context, scopeId, known.roomId, 'talk')
    const listening = isListening(media.tracks, known)
    const participant = stayInVoice(context, scopeId, { ...known, ...givenFields(media), listening })
    emit('mediaChanged', { scopeId, participant })
    return participant
  },

  roster({ scopeId, roomId }, context) {
    checkVoice(context, scopeId)
    const rooms: Record<string, VoiceParticipant[]> = {}
    for (const there of inVoice(context, scopeId, roomId)) (rooms[there.roomId] ??= []).push(there)
    const { store, userId } = context
    const seen = Object.entries(rooms).filter(([room]) => seesScope(store, userId, placeOfRoom(scopeId, room)))
    return { scopeId, rooms: Object.fromEntries(seen) }
  },

  myModeration({ scopeId }, context) {
    checkVoice(context, scopeId)
    return moderationOf(context, scopeId, context.userId)
  },

  moderate({ scopeId, userId, ...wanted }, context) {
    checkVoice(context, scopeId, 'write')
    const next = moderate(context, moderationOf(context, scopeId, userId), givenFields(wanted))
    const { serverMuted, serverDeafened } = next
    for (const there of inVoice(context, scopeId)) {
      if (there.userId === userId) stayInVoice(context, scopeId, { ...there, serverMuted, serverDeafened })
    }
    return next
  },

  move({ scopeId, userId, roomId, roomName }, context) {
    checkVoice(context, scopeId, 'write')
    if (!inVoice(context, scopeId).some(there => there.userId === userId)) throw context.refuse('NOT_IN_VOICE')
    if (!maySpeak(context.store, userId, placeOfRoom(scopeId, roomId))) {
      throw new Refusal(403, 'FORBIDDEN', 'They can’t join that channel')
    }
    const move = { roomId, roomName, at: Date.parse(context.now) }
    return moderate(context, moderationOf(context, scopeId, userId), { move })
  },

  ackMove({ scopeId, at }, context) {
    const known = moderationOf(context, scopeId, context.userId)
    const cleared = known.move?.at === at
    if (cleared) moderate(context, known, { move: null })
    return { scopeId, cleared }
  },

  disconnect({ scopeId, userId, roomId }, context) {
    checkVoice(context, scopeId, 'write')
    const theirs = inVoice(context, scopeId, roomId).filter(there => there.userId === userId)
    if (theirs.length === 0) throw context.refuse('NOT_IN_VOICE')
    for (const { sessionId } of theirs) endSession(context, scopeId, sessionId)
    return { scopeId, userId, disconnectedSessions: theirs.map(({ sessionId }) => sessionId) }
  },

  // A room with somebody in it is joined, not rung.
  ring({ scopeId, roomId }, context) {
    checkRoom(context, scopeId, roomId, 'talk')
    const { userId: by, now } = context
    if (inVoice(context, scopeId, roomId).some(({ userId }) => userId !== by)) return null
    const ring = { scopeId, roomId, by, at: Date.parse(now) }
    setRing(context, scopeId, roomId, ring)
    // Pages look for calls in the latest chats, and not in the archive.
    const place = seenPlace(context.store, by, roomId)
    if (place && 'chat' in place) recordActivity(context, place, now)
    return ring
  },

  decline({ scopeId, roomId }, context) {
    checkRoom(context, scopeId, roomId)
    const ring = ringIn(context, scopeId, roomId)
    if (ring?.by === context.userId) missRing(context, scopeId, roomId)
    else if (ring) declineRing(context, ring, context.userId)
    return { scopeId, roomId, cleared: ring !== null }
  },

  roomState({ scopeId, roomId }, context) {
    checkRoom(context, scopeId, roomId)
    const known = ringIn(context, scopeId, roomId)
    const ring = known && hearsRing(context.store, context.userId, known) ? known : null
    return { scopeId, roomId, ring, participants: inVoice(context, scopeId, roomId) }
  },

  usage({ scopeId, capHours }, context) {
    checkVoice(context, scopeId)
    return voiceUsage(context, scopeId, capHours)
  },

  sfuOpen({ scopeId, roomId, sessionId, capHours }, context) {
    const { store, userId, now, refuse, emit } = context
    checkRoom(context, scopeId, roomId, 'talk')
    const before = sfuSessions(store).get(sessionId)
    // Under another room’s name, whoever is put out of this one would go on hearing it.
    const isSame = before?.userId === userId && before.scopeId === scopeId && before.roomId === roomId
    if (before && !isSame) throw notAllowed()
    if (voiceUsage(context, scopeId, capHours).over) throw refuse('CAP_EXCEEDED')
    const session = { scopeId, roomId, sessionId, userId, createdAt: now }
    sfuSessions(store).put(sessionId, session)
    emit('sfuSessionChanged', session)
    return session
  },

  sfuAuthorize({ scopeId, sessionId, pulls }, { store, userId }) {
    const known = sfuSessions(store).get(sessionId)
    const isOwn = known?.userId === userId && known.scopeId === scopeId
    const { roomId } = known ?? {}
    const isNear = (id: string) => {
      const other = sfuSessions(store).get(id)
      return other?.scopeId === scopeId && other.roomId === roomId
    }
    return isOwn && pulls.every(isNear) ? { allowed: true, roomId } : { allowed: false }
  },

  sfuTracks({ scopeId, roomId }, context) {
    checkRoom(context, scopeId, roomId)
    return inVoice(context, scopeId, roomId).flatMap(
      ({ userId, name, sessionId, tracks, serverMuted, serverDeafened }) => {
        if (!tracks) return []
        // The page of whoever is muted may send on.
        const isHeard = !serverMuted && !serverDeafened
        return { userId, name, sessionId, tracks: isHeard ? tracks : { ...tracks, mic: undefined } }
      },
    )
  },
})

/** Tracks say all that somebody sends, and so leave out what has ended. */
const isListening = (tracks?: VoiceTracks, before?: VoiceParticipant): boolean =>
  tracks ? tracks.listening === true : before?.listening === true

function checkVoice(context: Caller<never>, scopeId: string, right: Right = 'read') {
  // In a direct chat nobody is above the others.
  if (right === 'write' && !scopeId.startsWith('server:')) throw notAllowed()
  checkScope(context, scopeId, right, 'can_moderate_voice')
}

const liesIn = (store: Store, scopeId: string, roomId: string) =>
  scopeId.startsWith('dm:') ? roomId === scopeId : `server:${homes(store).get(roomId)}` === scopeId

/** Speaking or ringing in a room needs the right to talk. */
function checkRoom(context: Caller<never>, scopeId: string, roomId: string, right: Right = 'read') {
  checkVoice(context, scopeId)
  // A voice in a room of another scope would be heard there and stand in no list of it.
  if (!liesIn(context.store, scopeId, roomId)) throw notAllowed()
  checkScope(context, placeOfRoom(scopeId, roomId), right)
}
