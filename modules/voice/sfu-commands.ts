import type { CommandSpec } from '#core/contract.ts'
import { z } from '#core/zod.ts'
import { onlyBackend } from '../offered.ts'
import { capHours, notOffered, Room, Session } from './command-parts.ts'
import { voiceId, VoiceSfuSession, VoiceSfuTrackEntry } from './data.ts'

/** What ties the sessions on the voice server (the SFU) to people and rooms. */
export const sfuCommands = {
  sfuOpen: {
    ...notOffered,
    description: 'Bind a new session on the voice server to the caller and a room, within the monthly limit.',
    consequence: onlyBackend,
    effect: 'write',
    input: Room.extend({ sessionId: voiceId, capHours }),
    output: VoiceSfuSession,
    errors: { CAP_EXCEEDED: { status: 403, message: 'Monthly voice time limit reached for this scope' } },
    capability: 'voice.join',
    emits: ['sfuSessionChanged'],
    example: { scopeId: 'server:s-1', roomId: 'c-1', sessionId: 'session-1' },
  },
  sfuAuthorize: {
    ...notOffered,
    description: 'Check that the caller owns a session on the voice server, and may pull tracks from others.',
    effect: 'read',
    input: Session.extend({ pulls: z.array(voiceId).default([]).describe('The sessions to pull from') }),
    output: z.object({ allowed: z.boolean(), roomId: voiceId.optional() }),
    errors: {},
    capability: 'voice.join',
    example: { scopeId: 'server:s-1', sessionId: 'session-1', pulls: ['session-2'] },
  },
  sfuTracks: {
    ...notOffered,
    description: 'List the tracks that the participants of a room publish on the voice server.',
    effect: 'read',
    input: Room,
    output: z.array(VoiceSfuTrackEntry),
    errors: {},
    capability: 'voice.read',
    example: { scopeId: 'server:s-1', roomId: 'c-1' },
  },
} as const satisfies Record<string, CommandSpec>
