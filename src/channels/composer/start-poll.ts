import { defaultToaster } from '#kit/overlays/toast/toaster.ts'
import { callContract, failureMessage, message } from '#src/backend/backend.ts'
import { createModulesClient } from '#src/backend/modules/modules-post.ts'
import { createKeyed, KEPT_MS } from '#src/lib/kept-keys.ts'
import { toPlaceId } from '#src/places/directory/place-id.ts'
import type { Poll } from './poll-form.ts'

const keyed = createKeyed(undefined, undefined, KEPT_MS)

/** Sends a poll to a channel's id, or to `dm:<id>`. */
export async function startPoll(place: string, { question, answers, multi = false }: Poll): Promise<void> {
  const sent = { placeId: toPlaceId(place), text: question, poll: { answers: [...answers], multi } }
  try {
    const send = (clientKey: string) => callContract(createModulesClient(), message, 'send', { ...sent, clientKey })
    await keyed(sent.placeId, send, { sent })
  } catch (error) {
    defaultToaster.error(failureMessage(error, "Couldn't start the poll."))
    throw error
  }
}
