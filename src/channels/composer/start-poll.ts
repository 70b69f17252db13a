import { randomId } from '#core/random-id.ts'
import { defaultToaster } from '#kit/overlays/toast/toaster.ts'
import { callContract, failureMessage, message } from '#src/backend/backend.ts'
import { createModulesClient } from '#src/backend/modules/modules-post.ts'
import { toPlaceId } from '#src/places/directory/place-id.ts'
import type { Poll } from './poll-form.ts'

/** Polls whose answer was lost, with the key by which the backend knows them when they are sent again. */
const unsure = new Map<string, string>()

/** Sends a poll to a channel's id, or to `dm:<id>`. */
export async function startPoll(place: string, { question, answers, multi = false }: Poll): Promise<void> {
  const sent = { placeId: toPlaceId(place), text: question, poll: { answers: [...answers], multi } }
  const content = JSON.stringify(sent)
  const clientKey = unsure.get(content) ?? randomId()
  unsure.set(content, clientKey)
  try {
    await callContract(createModulesClient(), message, 'send', { ...sent, clientKey })
    unsure.delete(content)
  } catch (error) {
    defaultToaster.error(failureMessage(error, "Couldn't start the poll."))
    throw error
  }
}
