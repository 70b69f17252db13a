import { useMemo } from 'react'
import { isRecord } from '#core/json-schema.ts'
import { botRecords } from '#modules/bot/records.ts'
import { directChatRecords } from '#modules/direct-chat/records.ts'
import { currentProfileId } from '#src/backend/backend.ts'
import { useNativeView } from '#src/backend/modules/native-view.ts'
import { useLastAnswer } from '#src/lib/use-last-answer.ts'
import { type ChatNativeDm, toChatNativeDms } from './direct-chat.ts'
import { type DirectoryQuery, refetchAll } from './directory-query.ts'
import { useAccountLookup } from './use-accounts.ts'
import { useTopicNews } from './use-topic-news.ts'

/** Further ones are left out. */
export const MAX_DIRECT_CHATS = 100

/** The signed-in person's direct chats, most recent first. */
export function useDirectChats(): DirectoryQuery<readonly ChatNativeDm[]> {
  const chats = useNativeView(directChatRecords, 'mine', { limit: MAX_DIRECT_CHATS })
  const listed = chats.data?.items
  const bots = useNativeView(botRecords, 'list', { limit: 100 })
  const memberIds = useMemo(() => listed?.flatMap(({ members }) => members.map(({ id }) => id)) ?? [], [listed])
  const { accounts, isSettled, missingName } = useAccountLookup(memberIds)

  const me = currentProfileId()
  // The chat with the latest message comes first.
  useTopicNews(me ? [`members:${me}:reads`] : [], ['unread'], payload => {
    if (isRecord(payload) && String(payload.placeId).startsWith('dm:')) chats.hearNews()
  })
  const named = useMemo(() => {
    // Without names the list would show ids for a moment.
    if (!listed || !isSettled || bots.status === 'loading') return undefined
    return toChatNativeDms(listed, me, accounts, new Map(bots.data?.items.map(bot => [bot.id, bot])), missingName)
  }, [listed, isSettled, bots.status, bots.data, accounts, missingName, me])

  return {
    data: useLastAnswer(named),
    error: chats.error,
    fetching: !named && !chats.error,
    refetch: refetchAll(chats, bots),
  }
}
