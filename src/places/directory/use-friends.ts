import { useMemo } from 'react'
import { directChatRecords } from '#modules/direct-chat/records.ts'
import { currentProfileId } from '#src/backend/backend.ts'
import type { ChatNativePerson } from '#src/people/looks/chat-person.ts'
import { useNativeView } from '#src/backend/modules/native-view.ts'
import { type DirectoryQuery, refetchAll } from './directory-query.ts'
import { useMyServers } from './use-my-servers.ts'
import { useNamedPeople, usePeopleIds } from './use-people.ts'

export type PersonSummary = ChatNativePerson

/** Longer lists help nobody to pick. */
const MAX_FRIENDS = 200

/** Whom the signed-in person can reach: first those of their direct chats, then those of their servers. */
export function useFriends(): DirectoryQuery<readonly PersonSummary[]> & {
  readonly areCut: boolean
  /** Who of them shares a server. */
  readonly inServers: readonly string[]
} {
  const me = currentProfileId()
  const chats = useNativeView(directChatRecords, 'mine', me ? { limit: 100 } : undefined)
  const listedChats = chats.data?.items
  const servers = useMyServers(me !== undefined)
  const listed = usePeopleIds(servers.items ?? (servers.error && NONE))

  const known = useMemo(() => {
    if (!listed.data || !(listedChats ?? chats.error)) return undefined
    const partners = listedChats?.flatMap(({ members }) => members) ?? []
    const partnerIds = partners.flatMap(({ id, kind }) => (kind === 'person' && id !== me ? [id] : []))
    return [...new Set([...partnerIds, ...listed.data])]
  }, [listedChats, chats.error, listed.data, me])
  const ids = useMemo(() => known?.slice(0, MAX_FRIENDS), [known])
  const friends = useNamedPeople(ids)
  return {
    data: friends,
    areCut: known !== undefined && known.length > MAX_FRIENDS,
    inServers: listed.data ?? NONE,
    error: listed.error,
    fetching: me !== undefined && !listed.error && (!friends || listed.fetching),
    refetch: async () => {
      await refetchAll(chats, servers)()
      listed.refetch()
    },
  }
}

const NONE: readonly never[] = []
