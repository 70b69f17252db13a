import { account, callContract, currentProfileId, RpcError } from '#src/backend/backend.ts'
import { createModulesClient } from '#src/backend/modules/modules-post.ts'
import { VoiceJoinError } from '../transport/voice-join-error.ts'

/** Before each further try. */
const PAUSES_MS = [250, 750, 2000]

/** Whoever is signed in, by the name that the others see. */
export async function ownAccount(): Promise<{ readonly id: string; readonly name: string }> {
  const id = currentProfileId()
  if (!id) throw new VoiceJoinError('Sign in first.')
  const client = createModulesClient()
  for (let tries = 0; ; tries++) {
    try {
      const { displayName, name } = await callContract(client, account, 'get', { id })
      return { id, name: displayName?.trim() || name } // no call takes somebody without a name
    } catch (error) {
      const pause = PAUSES_MS[tries]
      if (error instanceof RpcError || pause === undefined) throw error
      await new Promise(resolve => setTimeout(resolve, pause))
    }
  }
}
