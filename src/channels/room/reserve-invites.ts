import type { ModuleClient } from '#frontend/live/module-client.ts'
import { bot } from '#modules/bot/contract.ts'
import { callContract, withFailureMessage } from '#src/backend/backend.ts'

/** Gives what invites people by e-mail to a shared bot. */
export const reserveInvitesFor = (client: ModuleClient, code: string) => async (emails: readonly string[]) => {
  const asked = callContract(client, bot, 'reserveInvites', { code, emails: [...emails] })
  const reserved = await withFailureMessage(asked, "Couldn't send the invites.")
  return { sent: reserved.emails.length, skipped: reserved.skipped }
}
