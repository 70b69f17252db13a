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
  const serverIds = servers.items?.map(({ id }) => id)
  const key = serverIds && `people:${currentProfileId() ?? ''}:${serverIds.join(',')}`
  const loaded = useAsyncQuery(key, async signal => {
    const ids = await listPeopleIds(client, serverIds ?? [], signal)
    const people = (await lookUpAccounts(client, ids, signal)).map(toChatNativePerson)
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

/** Who else is in these servers. One that can't be read adds nobody. */
export async function listPeopleIds(
  client: ModuleClient,
  serverIds: readonly string[],
  signal?: AbortSignal,
): Promise<string[]> {
  const me = currentProfileId()
  const lists = await Promise.all(serverIds.map(id => listMembers(client, id, signal).catch(() => [])))
  const people = lists.flat().filter(({ kind, memberId }) => kind === 'person' && memberId !== me)
  return [...new Set(people.map(({ memberId }) => memberId))]
}

/** Larger servers are searched, not listed. */
const MAX_MEMBERS = 2000

async function listMembers(client: ModuleClient, serverId: string, signal?: AbortSignal): Promise<Member[]> {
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
