import { backendUrl } from '#src/backend/backend.ts'
import { hexOf } from '#src/lib/hex.ts'

const TOKEN_BYTES = 24

/** A secret with which a caller may start the task. */
export const newWebhookToken = (): string => hexOf(crypto.getRandomValues(new Uint8Array(TOKEN_BYTES)))

/** All that the backend keeps of it. */
export async function webhookTokenHash(token: string): Promise<string> {
  return hexOf(new Uint8Array(await crypto.subtle.digest('SHA-512', new TextEncoder().encode(token))))
}

export const WEBHOOK_PATH = '/api/trigger-webhook'

/** An example of a call, for a terminal. The token is no longer known. */
export const webhookCurl = (triggerId: string): string =>
  [
    `curl -X POST '${backendUrl(WEBHOOK_PATH)}'`,
    `  -H 'Authorization: Bearer <TOKEN>'`,
    `  -H 'Content-Type: application/json'`,
    `  -d '${JSON.stringify({ triggerId })}'`,
  ].join(' \\\n')
