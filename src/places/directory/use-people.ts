import { useMemo } from 'react'
import type { ModuleClient } from '#frontend/live/module-client.ts'
import { wholeList } from '#frontend/live/whole-list.ts'
import { member } from '#modules/member/contract.ts'
import type { Member } from '#modules/member/data.ts'
import type { Server } from '#modules/server/data.ts'
import { callContract, currentProfileId } from '#src/backend/backend.ts'
import { useModulesConnection } from '#src/backend/modules/modules-live.tsx'
import { useLastAnswer } from '#src/lib/use-last-answer.ts'
import { type ChatNativePerson, toChatNativePerson } from '#src/people/looks/chat-person.ts'
import { type DirectoryQuery, refetchAll } from './directory-query.ts'
import { useAccountLookup } from './use-accounts.ts'
import { useAsyncQuery } from '#src/records/use-async-query.ts'
import { useMyServers } from './use-my-servers.ts'
import { useTopicNews } from './use-topic-news.ts'

/** Everybody who shares a server with the signed-in person. */
export function usePeople(enabled = true): DirectoryQuery<readonly ChatNativePerson[]> {
  const servers = useMyServers(enabled)
  const listed = usePeopleIds(servers.items)
  const people = useNamedPeople(listed.data)
  return {
    data: people,
    error: servers.error ?? listed.error,
    fetching: enabled && ((!servers.items && !servers.error) || listed.fetching || (!people && !listed.error)),
    refetch: async () => {
      await refetchAll(servers)()
      listed.refetch()
    },
  }
}

/** The people of these ids, once they have names. */
export function useNamedPeople(ids: readonly string[] | undefined): readonly ChatNativePerson[] | undefined {
  const { accounts, isSettled } = useAccountLookup(ids ?? [])
  const people = useMemo(() => ids?.flatMap(id => accounts.get(id) ?? []).map(toChatNativePerson), [ids, accounts])
  return useLastAnswer(isSettled ? people : undefined)
}

/** The last list, which is shown while it is read again. */
let last: { readonly key: string; readonly ids: readonly string[] } | undefined

/** Who else is in these servers, as it changes. One that can't be read adds nobody. */
export function usePeopleIds(servers: readonly Server[] | undefined) {
  const { client } = useModulesConnection()
  const me = currentProfileId()
  const serverIds = servers?.map(({ id }) => id)
  const key = serverIds && `people:${me ?? ''}:${serverIds.join(',')}`
  const listed = useAsyncQuery(key, async signal => {
    const lists = await Promise.all((serverIds ?? []).map(id => listMembers(client, id, signal).catch(() => [])))
    const people = lists.flat().filter(({ kind, memberId }) => kind === 'person' && memberId !== me)
    const ids = [...new Set(people.map(({ memberId }) => memberId))]
    if (key) last = { key, ids }
    return ids
  })
  const topics = serverIds?.map(id => `servers:${id}:members`) ?? []
  useTopicNews(topics, ['joined', 'left', 'removed'], listed.refetch)
  const known = !listed.error && last?.key === key ? last?.ids : undefined
  return { ...listed, data: listed.data ?? known }
}

async function listMembers(client: ModuleClient, serverId: string, signal: AbortSignal): Promise<readonly Member[]> {
  const { items } = await wholeList(cursor => {
    signal.throwIfAborted()
    return callContract(client, member, 'list', { serverId, limit: 100, cursor })
  })
  return items
}
