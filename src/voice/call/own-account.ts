import { account, callContract, currentProfileId, RpcError } from '#src/backend/backend.ts'
import { createModulesClient } from '#src/backend/modules/modules-post.ts'
import { shownName, toChatNativePerson } from '#src/people/looks/chat-person.ts'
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
      return { id, name: shownName(toChatNativePerson(await callContract(client, account, 'get', { id }))) }
    } catch (error) {
      const pause = PAUSES_MS[tries]
      if (error instanceof RpcError || pause === undefined) throw error
      await new Promise(resolve => setTimeout(resolve, pause))
    }
  }
}
