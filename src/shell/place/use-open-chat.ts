import { useMemo } from 'react'
import { callContract, currentProfileId, directChat } from '#src/backend/backend.ts'
import { useModulesConnection } from '#src/backend/modules/modules-live.tsx'
import { type ChatNativeDm, toChatNativeDm } from '#src/places/directory/direct-chat.ts'
import { useAccountLookup } from '#src/places/directory/use-accounts.ts'
import { useAsyncQuery } from '#src/places/directory/use-async-query.ts'

/**
 * The direct chat with this id. Lists leave out a room in which nobody else is yet, and have a new chat a little later,
 * so one that isn't listed is asked for by itself. Null: there is none for this person.
 */
export function useOpenChat(
  dmId: string | undefined,
  dms: readonly ChatNativeDm[] | undefined,
): ChatNativeDm | null | undefined {
  const { client } = useModulesConnection()
  const listed = dms?.find(({ id }) => id === dmId)
  const isUnlisted = dmId !== undefined && dms !== undefined && !listed
  const { data: chat, error } = useAsyncQuery(isUnlisted ? `direct-chat:${dmId}` : undefined, () =>
    callContract(client, directChat, 'get', { id: dmId ?? '' }),
  )
  const memberIds = useMemo(() => chat?.members.map(({ id }) => id) ?? [], [chat])
  const { accounts, isSettled } = useAccountLookup(memberIds)
  const unlisted = useMemo(
    () => (chat && isSettled ? toChatNativeDm(chat, currentProfileId(), accounts, new Map()) : undefined),
    [chat, isSettled, accounts],
  )
  if (!isUnlisted) return listed
  return error ? null : unlisted
}
