import type { ModuleClient } from '#frontend/live/module-client.ts'
import { member } from '#modules/member/contract.ts'
import type { Member } from '#modules/member/data.ts'
import { callContract, currentProfileId } from '#src/backend/backend.ts'
import { useModulesConnection } from '#src/backend/modules/modules-live.tsx'
import { type ChatNativePerson, toChatNativePerson } from '#src/people/looks/chat-person.ts'
import { type DirectoryQuery, refetchAll } from './directory-query.ts'
import { lookUpAccounts } from './use-accounts.ts'
import { useAsyncQuery } from './use-async-query.ts'
import { useMyServers } from './use-my-servers.ts'

type People = readonly ChatNativePerson[]

/** The last list, which is shown while it is read again. */
let last: { readonly key: string; readonly people: People } | undefined

/** Everybody who shares a server with the signed-in person. */
export function usePeople(enabled = true): DirectoryQuery<People> {
  const { client } = useModulesConnection()
  const servers = useMyServers(enabled)
  const me = currentProfileId() ?? ''
  const serverIds = servers.items?.map(({ id }) => id)
  const key = serverIds && `people:${me}:${serverIds.join(',')}`
  const loaded = useAsyncQuery(key, async signal => {
    const lists = await Promise.all((serverIds ?? []).map(id => listMembers(client, id, signal).catch(() => [])))
    const ids = lists.flat().flatMap(({ kind, memberId }) => (kind === 'person' && memberId !== me ? [memberId] : []))
    const people = (await lookUpAccounts(client, [...new Set(ids)], signal)).map(toChatNativePerson)
    if (key) last = { key, people }
    return people
  })
  const known = !loaded.error && last?.key === key ? last?.people : undefined
  return {
    data: loaded.data ?? known,
    error: servers.error ?? loaded.error,
    fetching: enabled && ((!servers.items && !servers.error) || loaded.fetching),
    refetch: async () => {
      await refetchAll(servers)()
      loaded.refetch()
    },
  }
}

/** Larger servers are searched, not listed. */
const MAX_MEMBERS = 2000

export async function listMembers(client: ModuleClient, serverId: string, signal?: AbortSignal): Promise<Member[]> {
  const members: Member[] = []
  let cursor: string | undefined
  do {
    signal?.throwIfAborted()
    const page = await callContract(client, member, 'list', { serverId, limit: 100, cursor })
    members.push(...page.items)
    cursor = page.next
  } while (cursor !== undefined && members.length < MAX_MEMBERS)
  return members
}
