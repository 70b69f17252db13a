import { expect, test } from 'vitest'
import type { VoiceParticipant } from '#modules/voice/data.ts'
import { voiceRoomsOf } from './voice-rooms.ts'

const session = (userId: string, sessionId: string, until: number, screenSharing = false): VoiceParticipant => ({
  userId,
  sessionId,
  until,
  screenSharing,
  name: userId,
  roomId: 'stand-up',
  muted: false,
  deafened: false,
  speaking: false,
  serverMuted: false,
  serverDeafened: false,
  listening: false,
})

test('whoever has two sessions is in the room once', () => {
  const sessions = [session('priya', 'lost', 10, true), session('mara', 'm', 20), session('priya', 'new', 30)]
  const rooms = voiceRoomsOf({ scopeId: 'server:s', rooms: { 'stand-up': sessions } })
  expect(rooms.get('stand-up')).toMatchObject([
    { id: 'priya', until: 30, live: true, liveUntil: 10 },
    { id: 'mara', until: 20 },
  ])
})
