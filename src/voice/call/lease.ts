import type { VoiceTracks } from '#modules/voice/data.ts'
import { isNetworkFailure } from '#src/backend/backend.ts'
import { unasked } from '#src/lib/asked-first.ts'
import { repeatedRead } from '#src/records/repeated-read.ts'
import { VoiceRpcError, type VoiceClient } from '../transport/voice-client.ts'
import { voiceRoomId, voiceScopeId } from '../transport/voice-scope.ts'
import type { VoiceTarget } from './voice-target.ts'

type Media = { readonly name?: string; readonly screenSharing?: boolean; readonly tracks?: VoiceTracks }
type Leases = Pick<VoiceClient, 'join' | 'leave'>

/** Says that one is in the call. The backend forgets whoever doesn't say so again within a minute. */
export async function stayInCall(client: Leases, target: VoiceTarget, sessionId: string, media: Media): Promise<void> {
  const room = { scopeId: voiceScopeId(target), roomId: voiceRoomId(target) }
  try {
    // The user agreed when they joined, and this comes again and again.
    await unasked(() => client.join({ ...room, sessionId, ...media }))
  } catch (error) {
    console.warn("[voice] couldn't tell the server you're in the call", error)
  }
}

/** Done after the first try. Without a connection it is said as soon as there is one: until then others see one there. */
export async function leaveRoom(client: Leases, target: VoiceTarget, sessionId: string): Promise<void> {
  if (!sessionId) return
  const repeats = repeatedRead(() => void leave())
  const leave = () =>
    client.leave({ scopeId: voiceScopeId(target), sessionId }).then(repeats.answered, (error: unknown) => {
      const mayPass = error instanceof VoiceRpcError ? error.status >= 500 : isNetworkFailure(error)
      if (mayPass) repeats.tryLater()
      else repeats.answered()
    })
  await leave()
}
