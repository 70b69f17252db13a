import { fetchInSession } from '#src/lib/session-scope.ts'
import { backendAddress } from '../backend-address.ts'
import { remoteFlags, type RemoteFlags } from './flag-catalogue.ts'

export type FlagScope = { readonly serverId?: string; readonly projectId?: string }

/** The flags of a place; nothing when the backend didn't tell. */
export async function fetchFlags(
  { serverId, projectId }: FlagScope,
  signal?: AbortSignal,
): Promise<RemoteFlags | undefined> {
  const query = new URLSearchParams({ ...(serverId && { serverId }), ...(projectId && { projectId }) }).toString()
  try {
    const address = backendAddress(`/api/flags${query && `?${query}`}`)
    const answer = await fetchInSession(address, { credentials: 'include', signal })
    return answer.ok ? remoteFlags.safeParse(await answer.json()).data : undefined
  } catch {
    return undefined // offline, or not asked any more
  }
}
