import { z } from '#core/zod.ts'
import { voiceId, VoiceTracks } from './data.ts'

/** What a participant says of its own media. */
export const media = {
  muted: z.boolean().optional(),
  deafened: z.boolean().optional(),
  speaking: z.boolean().optional(),
  screenSharing: z.boolean().optional(),
  tracks: VoiceTracks.optional(),
}

export const Session = z.object({ scopeId: voiceId, sessionId: voiceId })
export const Room = z.object({ scopeId: voiceId, roomId: voiceId })
export const Person = z.object({ scopeId: voiceId, userId: voiceId })

/** A caller can ask for less than the scope's limit, never for more. */
export const capHours = z.number().positive().optional()

const inTheClient = { reason: 'Voice calls stay in the live media client' }
export const notOffered = { tool: inTheClient, cli: inTheClient }
export const onlyForPeople = { tool: inTheClient, cli: true } as const

export const notInVoice = { NOT_IN_VOICE: { status: 404, message: 'They are not in voice' } }
