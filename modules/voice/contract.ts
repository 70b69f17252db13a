import { defineContract } from '#core/contract.ts'
import { z } from '#core/zod.ts'
import { offeredFreely } from '../offered.ts'
import * as data from './data.ts'
import { moderationCommands } from './moderation-commands.ts'
import { capHours, media, notOffered, onlyForPeople, Room, Session } from './command-parts.ts'
import { sfuCommands } from './sfu-commands.ts'

const { VoiceModerationState, VoiceMove, VoiceParticipant, VoiceRing, VoiceRoomState, VoiceScopeRoster } = data
const { VoiceSfuSession, VoiceSfuTrackEntry, VoiceTracks, VoiceUsage } = data
const { voiceId, voiceName } = data

const scopeId = voiceId
const topic = 'voice:{scopeId}'
const room = { scopeId: 'server:s-1', roomId: 'c-1' }

export const voice = defineContract({
  name: 'voice',
  description:
    'The live state of voice calls: who is in which room with which media, rings, moderation and voice time.',
  data: {
    VoiceTracks,
    VoiceParticipant,
    VoiceScopeRoster,
    VoiceMove,
    VoiceModerationState,
    VoiceRing,
    VoiceRoomState,
    VoiceUsage,
    VoiceSfuSession,
    VoiceSfuTrackEntry,
  },
  requestIds: { keepHours: 1 },
  commands: {
    join: {
      ...notOffered,
      description: 'Join a voice room, or stay in it.',
      consequence: 'Lets the others in the call hear you',
      effect: 'write',
      input: Room.extend({ sessionId: voiceId, name: voiceName.optional(), ...media }),
      output: VoiceParticipant,
      errors: { SESSION_ENDED: { status: 409, message: 'This voice session has already ended' } },
      capability: 'voice.join',
      emits: ['rosterChanged', 'ringChanged'],
      example: { ...room, sessionId: 'session-1' },
    },
    leave: {
      ...notOffered,
      description: 'Leave a voice room, and end the session.',
      consequence: null,
      effect: 'write',
      input: Session,
      output: Session.extend({ left: z.boolean() }),
      errors: {},
      capability: 'voice.join',
      emits: ['rosterChanged', 'ringChanged'],
      example: { scopeId: 'server:s-1', sessionId: 'session-1' },
    },
    updateMedia: {
      ...notOffered,
      description: 'Change the caller’s mute, deafen, speaking, screen share or published tracks.',
      consequence: null,
      effect: 'write',
      input: Session.extend(media),
      output: VoiceParticipant,
      errors: { NOT_FOUND: { status: 404, message: 'No active voice session found' } },
      capability: 'voice.join',
      emits: ['mediaChanged', 'rosterChanged'],
      example: { scopeId: 'server:s-1', sessionId: 'session-1', muted: true },
    },
    roster: {
      ...offeredFreely,
      description: 'Read who is in every voice room of a scope, or in one room.',
      effect: 'read',
      input: z.object({ scopeId, roomId: voiceId.optional() }),
      output: VoiceScopeRoster,
      errors: {},
      capability: 'voice.read',
      example: { scopeId: 'server:s-1' },
    },
    ...moderationCommands,
    ring: {
      ...notOffered,
      description: 'Ring a room, as for a direct call.',
      consequence: 'Calls the others',
      effect: 'write',
      input: Room,
      output: VoiceRing.nullable(),
      errors: {},
      capability: 'voice.join',
      emits: ['ringChanged'],
      example: { scopeId: 'dm:d-1', roomId: 'd-1' },
    },
    decline: {
      ...notOffered,
      description: 'Decline or cancel a room’s ring.',
      consequence: 'Declines this call as you',
      effect: 'write',
      input: Room,
      output: Room.extend({ cleared: z.boolean() }),
      errors: {},
      capability: 'voice.join',
      emits: ['ringChanged'],
      example: { scopeId: 'dm:d-1', roomId: 'd-1' },
    },
    roomState: {
      ...notOffered,
      description: 'Read a room’s ring and who is in it.',
      effect: 'read',
      input: Room,
      output: VoiceRoomState,
      errors: {},
      capability: 'voice.read',
      example: room,
    },
    usage: {
      ...onlyForPeople,
      description: 'Read a scope’s voice time this month.',
      effect: 'read',
      input: z.object({ scopeId, capHours }),
      output: VoiceUsage,
      errors: {},
      capability: 'voice.read',
      example: { scopeId: 'server:s-1' },
    },
    ...sfuCommands,
  },
  events: {
    rosterChanged: { description: 'The participants of a room changed.', topic, payload: Room },
    mediaChanged: {
      description: 'A participant changed mute, deafen, speaking, screen share or tracks.',
      topic,
      payload: z.object({ scopeId, participant: VoiceParticipant }),
    },
    moderationChanged: {
      description: 'A participant’s moderation or pending move changed.',
      topic,
      payload: VoiceModerationState,
    },
    ringChanged: {
      description: 'A ring started or ended.',
      topic,
      payload: Room.extend({ ring: VoiceRing.nullable() }),
    },
    sfuSessionChanged: {
      description: 'A session on the voice server was bound to a room.',
      topic,
      payload: VoiceSfuSession,
    },
  },
})
