import { directChatRecords } from '#modules/direct-chat/records.ts'
import { currentProfileId } from '#src/backend/backend.ts'
import { useModulesConnection } from '#src/backend/modules/modules-live.tsx'
import { useLastAnswer } from '#src/lib/use-last-answer.ts'
import { type ChatNativePerson, toChatNativePerson } from '#src/people/looks/chat-person.ts'
import { useRecords } from '#src/records/records-binding.tsx'
import { type DirectoryQuery, refetchAll } from './directory-query.ts'
import { usePages } from './follow-views.ts'
import { lookUpAccounts } from './use-accounts.ts'
import { useAsyncQuery } from './use-async-query.ts'
import { useMyServers } from './use-my-servers.ts'
import { listPeopleIds } from './use-people.ts'

export type PersonSummary = ChatNativePerson

/** Longer lists help nobody to pick. */
const MAX_FRIENDS = 200

/** Whom the signed-in person can reach: first those of their direct chats, then those of their servers. */
export function useFriends(): DirectoryQuery<readonly PersonSummary[]> {
  const { client } = useModulesConnection()
  const me = currentProfileId()
  const { views } = useRecords(directChatRecords)
  const chats = usePages(views.mine, me ? { limit: 100 } : undefined)
  const servers = useMyServers(me !== undefined)

  const isListed = (chats.items ?? chats.error) && (servers.items ?? servers.error)
  const serverIds = servers.items?.map(({ id }) => id) ?? []
  const partners = chats.items?.flatMap(({ members }) => members) ?? []
  const partnerIds = partners.flatMap(({ id, kind }) => (kind === 'person' && id !== me ? [id] : []))
  const key = me && isListed && `friends:${[me, serverIds, ...new Set(partnerIds)].join(':')}`
  const loaded = useAsyncQuery(key, async signal => {
    const members = await listPeopleIds(client, serverIds, signal)
    const ids = [...new Set([...partnerIds, ...members])].slice(0, MAX_FRIENDS)
    return (await lookUpAccounts(client, ids, signal)).map(toChatNativePerson)
  })
  return {
    data: useLastAnswer(loaded.data),
    error: loaded.error,
    fetching: me !== undefined && (!isListed || loaded.fetching),
    refetch: async () => {
      await refetchAll(chats, servers)()
      loaded.refetch()
    },
  }
}
