import { callContract, failureMessage, message } from '#src/backend/backend.ts'
import { createModulesClient } from '#src/backend/modules/modules-post.ts'
import { defaultToaster } from '#kit/overlays/toast/toaster.ts'
import { createTurns } from '#src/lib/in-turn.ts'

const inTurn = createTurns()

/** Adds this person's vote for an answer, or takes it back. */
export const votePoll = (id: string, answerIndex: number): Promise<void> =>
  orSay(
    "Couldn't save your vote.",
    inTurn([id], () => callContract(createModulesClient(), message, 'vote', { id, answerIndex })),
  )

export const closePoll = (id: string): Promise<void> =>
  orSay("Couldn't end the poll.", callContract(createModulesClient(), message, 'closePoll', { id }))

/** The card must hear of a failure as well, to show what holds. */
async function orSay(fallback: string, saving: Promise<unknown>): Promise<void> {
  try {
    await saving
  } catch (error) {
    defaultToaster.error(failureMessage(error, fallback))
    throw error
  }
}
