import { vi } from 'vitest'
import type { VoiceModerationState, VoiceParticipant, VoiceRing } from '#modules/voice/data.ts'
import type { VoiceClient } from '../transport/voice-client.ts'

const ABSENT = { muted: false, deafened: false, serverMuted: false, serverDeafened: false, speaking: false }

/** The backend's voice commands for one room. Tests put people, rings and moderation into it. */
export function fakeVoiceBackend(me: string) {
  const people = new Map<string, VoiceParticipant>()
  let ring: VoiceRing | null = null
  let moderation = { serverMuted: false, serverDeafened: false, move: null } as Partial<VoiceModerationState>

  const enter = (userId: string, sessionId: string, roomId = 'c-1', media: Partial<VoiceParticipant> = {}) => {
    const there = { ...ABSENT, screenSharing: false, listening: false, name: userId, until: 0, ...media }
    const participant = { ...there, userId, sessionId, roomId }
    people.set(sessionId, participant)
    if (ring && ring.by !== userId) ring = null
    return participant
  }
  const client = {
    join: vi.fn(async ({ sessionId, roomId, name = me, tracks = {} }) =>
      enter(me, sessionId, roomId, { name, tracks }),
    ),
    leave: vi.fn(async ({ scopeId, sessionId }) => ({ scopeId, sessionId, left: people.delete(sessionId) })),
    ring: vi.fn(async room => (ring = { ...room, by: me, at: 1 })),
    decline: vi.fn(async room => {
      ring = null
      return { ...room, cleared: true }
    }),
    roomState: async room => ({ ...room, ring, participants: [...people.values()] }),
    myModeration: async ({ scopeId }) => ({
      scopeId,
      userId: me,
      serverMuted: false,
      serverDeafened: false,
      move: null,
      ...moderation,
    }),
    ackMove: vi.fn(async ({ scopeId }) => ({ scopeId, cleared: true })),
    updateMedia: async ({ sessionId }) => enter(me, sessionId),
    sfuTracks: async () =>
      [...people.values()].map(({ userId, name, sessionId, tracks = {} }) => ({ userId, name, sessionId, tracks })),
  } satisfies Partial<VoiceClient>

  return {
    client: client as typeof client & VoiceClient,
    enter,
    exit: (sessionId: string) => void people.delete(sessionId),
    decline: () => void (ring = null),
    moderate: (state: Partial<VoiceModerationState>) => void (moderation = state),
  }
}
