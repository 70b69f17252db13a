import { callContract } from '#frontend/live/contract-call.ts'
import { createModuleClient } from '#frontend/live/module-client.ts'
import { server } from '#modules/server/contract.ts'
import type { DesktopSession } from '../session.ts'

/** The page where anybody may join the server. A private one has none: its invites aren't for all who read a profile. */
export async function serverInvite(
  backend: string,
  session: Pick<DesktopSession, 'token'>,
  id: string,
): Promise<string | undefined> {
  const client = createModuleClient({ baseUrl: backend, token: (await session.token()) ?? undefined })
  const { visibility } = await callContract(client, server, 'get', { id })
  return visibility === 'public' ? `${backend}/s/${encodeURIComponent(id)}` : undefined
}
