import type { CommandSpec } from '#core/contract.ts'
import { z } from '#core/zod.ts'
import { offeredFreely, offeredOnApproval } from '../offered.ts'
import { VoiceModerationState, voiceId, voiceName, voiceTime } from './data.ts'
import { notInVoice, notOffered, Person } from './command-parts.ts'

const scopeId = voiceId

export const moderationCommands = {
  myModeration: {
    ...notOffered,
    description: 'Read the caller’s own server mute, server deafen and pending move.',
    effect: 'read',
    input: z.object({ scopeId }),
    output: VoiceModerationState,
    errors: {},
    capability: 'voice.read',
    example: { scopeId: 'server:s-1' },
  },
  moderate: {
    ...offeredFreely,
    description: 'Mute or deafen a participant for everybody, or take that back.',
    consequence: 'Mutes or deafens somebody for everybody, or takes that back',
    effect: 'write',
    input: Person.extend({ serverMuted: z.boolean().optional(), serverDeafened: z.boolean().optional() }),
    output: VoiceModerationState,
    errors: {},
    capability: 'voice.moderate',
    emits: ['moderationChanged', 'rosterChanged'],
    example: { scopeId: 'server:s-1', userId: 'a-1', serverMuted: true },
  },
  move: {
    ...offeredFreely,
    description: 'Move a participant to another room.',
    consequence: 'Moves somebody to another call',
    effect: 'write',
    input: Person.extend({ roomId: voiceId, roomName: voiceName.optional() }),
    output: VoiceModerationState,
    errors: notInVoice,
    capability: 'voice.moderate',
    emits: ['moderationChanged'],
    example: { scopeId: 'server:s-1', userId: 'a-1', roomId: 'c-2' },
  },
  ackMove: {
    ...notOffered,
    description: 'Say that the caller’s client followed a move.',
    consequence: null,
    effect: 'write',
    input: z.object({ scopeId, at: voiceTime.describe('Which move') }),
    output: z.object({ scopeId, cleared: z.boolean() }),
    errors: {},
    capability: 'voice.join',
    emits: ['moderationChanged'],
    example: { scopeId: 'server:s-1', at: 1_796_000_000_000 },
  },
  disconnect: {
    ...offeredOnApproval('Disconnected participant from voice', 'Disconnecting participant from voice'),
    description: 'Take a participant out of voice, and close their tracks on the voice server.',
    consequence: 'Disconnects this person from voice',
    effect: 'destructive',
    input: Person.extend({ roomId: voiceId.optional() }),
    output: Person.extend({ disconnectedSessions: z.array(voiceId) }),
    errors: notInVoice,
    capability: 'voice.moderate',
    emits: ['rosterChanged'],
    example: { scopeId: 'server:s-1', userId: 'a-1' },
  },
} as const satisfies Record<string, CommandSpec>
