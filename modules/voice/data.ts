import { safeRecord, z } from '#core/zod.ts'
import { dateTime, trimmedText } from '../fields.ts'

/** Of scopes (`server:<id>` or `dm:<id>`), rooms, people and sessions. */
export const voiceId = trimmedText(160)
export const voiceName = trimmedText(80)
/** Milliseconds since the epoch. */
export const voiceTime = z.int().min(0)
const track = trimmedText(160).optional()

/** What a participant publishes on the voice server. */
export type VoiceTracks = z.output<typeof VoiceTracks>
export const VoiceTracks = z.object({
  listening: z.boolean().optional(),
  mic: track,
  screen: track,
  screenAudio: track,
  camera: track,
})

export type VoiceParticipant = z.output<typeof VoiceParticipant>
export const VoiceParticipant = z.object({
  userId: voiceId,
  name: voiceName,
  sessionId: voiceId,
  roomId: voiceId,
  muted: z.boolean(),
  deafened: z.boolean(),
  serverMuted: z.boolean().describe('Set by a moderator'),
  serverDeafened: z.boolean().describe('Set by a moderator'),
  speaking: z.boolean(),
  screenSharing: z.boolean(),
  listening: z.boolean(),
  tracks: VoiceTracks.optional(),
  until: voiceTime.describe('When it is gone unless it joins again'),
})

export type VoiceScopeRoster = z.output<typeof VoiceScopeRoster>
export const VoiceScopeRoster = z.object({
  scopeId: voiceId,
  rooms: safeRecord(voiceId, z.array(VoiceParticipant)).describe('By the room’s id'),
})

/** A moderator moved them. It waits until their client follows. */
export const VoiceMove = z.object({ roomId: voiceId, roomName: voiceName.optional(), at: voiceTime })

export type VoiceModerationState = z.output<typeof VoiceModerationState>
export const VoiceModerationState = z.object({
  scopeId: voiceId,
  userId: voiceId,
  serverMuted: z.boolean(),
  serverDeafened: z.boolean(),
  move: VoiceMove.nullable(),
})

export type VoiceRing = z.output<typeof VoiceRing>
export const VoiceRing = z.object({ scopeId: voiceId, roomId: voiceId, by: voiceId, at: voiceTime })

export type VoiceRoomState = z.output<typeof VoiceRoomState>
export const VoiceRoomState = z.object({
  scopeId: voiceId,
  roomId: voiceId,
  ring: VoiceRing.nullable(),
  participants: z.array(VoiceParticipant),
})

/** A scope’s voice time this month. */
export type VoiceUsage = z.output<typeof VoiceUsage>
export const VoiceUsage = z.object({
  scopeId: voiceId,
  near: z.boolean().describe('Near the monthly limit'),
  over: z.boolean(),
  usedHours: z.number().optional(),
  capHours: z.number().optional(),
})

/** Binds a session on the voice server to its caller and room. */
export type VoiceSfuSession = z.output<typeof VoiceSfuSession>
export const VoiceSfuSession = z.object({
  scopeId: voiceId,
  roomId: voiceId,
  sessionId: voiceId,
  userId: voiceId,
  createdAt: dateTime,
})

export const VoiceSfuTrackEntry = z.object({
  userId: voiceId,
  name: voiceName,
  sessionId: voiceId,
  tracks: VoiceTracks,
})
