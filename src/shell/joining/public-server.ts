import { server } from '#modules/server/contract.ts'
import type { Server } from '#modules/server/data.ts'
import type { ModuleClient } from '#frontend/live/module-client.ts'
import { isRefusal } from '#frontend/live/rpc-error.ts'
import { callContract } from '#src/backend/backend.ts'
import { uploadAddress } from '#src/backend/uploads/upload-address.ts'

/** What newcomers see of a public server. */
export type PublicServer = {
  readonly id: string
  readonly name: string
  /** The address of a picture. */
  readonly icon?: string
  readonly description: string | null
  readonly rules: string | null
  /** How many people are in it and online, as far as the backend tells. */
  readonly members?: number
  readonly online?: number
}

export const toPublicServer = ({ id, name, icon, description, rules, members, online }: Server): PublicServer => ({
  id,
  name,
  ...(icon && { icon: uploadAddress(icon) }),
  description: description ?? null,
  rules: rules ?? null,
  members,
  online,
})

/** The most that the directory gives at once. */
export const DIRECTORY_LIMIT = 100

/** Null when no server of this id is public, or nobody can tell. */
export const findPublicServer = (client: ModuleClient, id: string): Promise<PublicServer | null> =>
  readPublicServer(client, id).catch(() => null)

/** Fails when nobody can tell, since the server may be public. */
export async function readPublicServer(client: ModuleClient, id: string): Promise<PublicServer | null> {
  const directory = await callContract(client, server, 'directory', { limit: DIRECTORY_LIMIT })
  const listed = directory.items.find(item => item.id === id)
  if (listed) return toPublicServer(listed)
  try {
    const found = await callContract(client, server, 'get', { id })
    return found.visibility === 'public' ? toPublicServer(found) : null
  } catch (error) {
    if (isRefusal(error)) return null
    throw error
  }
}

/** "12 members · 3 online" */
export function countsLine({ members, online }: Pick<PublicServer, 'members' | 'online'>): string {
  if (members === undefined) return ''
  return `${members} ${members === 1 ? 'member' : 'members'}${online ? ` · ${online} online` : ''}`
}
