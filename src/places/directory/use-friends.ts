import { useMemo } from 'react'
import { directChatRecords } from '#modules/direct-chat/records.ts'
import { currentProfileId } from '#src/backend/backend.ts'
import type { ChatNativePerson } from '#src/people/looks/chat-person.ts'
import { useRecords } from '#src/records/records-binding.tsx'
import { type DirectoryQuery, refetchAll } from './directory-query.ts'
import { usePages } from './follow-views.ts'
import { useMyServers } from './use-my-servers.ts'
import { useNamedPeople, usePeopleIds } from './use-people.ts'

export type PersonSummary = ChatNativePerson

/** Longer lists help nobody to pick. */
const MAX_FRIENDS = 200

/** Whom the signed-in person can reach: first those of their direct chats, then those of their servers. */
export function useFriends(): DirectoryQuery<readonly PersonSummary[]> {
  const me = currentProfileId()
  const { views } = useRecords(directChatRecords)
  const chats = usePages(views.mine, me ? { limit: 100 } : undefined)
  const servers = useMyServers(me !== undefined)
  const listed = usePeopleIds(servers.items ?? (servers.error && NONE))

  const ids = useMemo(() => {
    if (!listed.data || !(chats.items ?? chats.error)) return undefined
    const partners = chats.items?.flatMap(({ members }) => members) ?? []
    const partnerIds = partners.flatMap(({ id, kind }) => (kind === 'person' && id !== me ? [id] : []))
    return [...new Set([...partnerIds, ...listed.data])].slice(0, MAX_FRIENDS)
  }, [chats.items, chats.error, listed.data, me])
  const friends = useNamedPeople(ids)
  return {
    data: friends,
    error: listed.error,
    fetching: me !== undefined && !listed.error && (!friends || listed.fetching),
    refetch: async () => {
      await refetchAll(chats, servers)()
      listed.refetch()
    },
  }
}

const NONE: readonly never[] = []
