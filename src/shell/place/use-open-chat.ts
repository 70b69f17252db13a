import { useMemo } from 'react'
import { isRefusal } from '#frontend/live/rpc-error.ts'
import { callContract, currentProfileId, directChat } from '#src/backend/backend.ts'
import { useModulesConnection } from '#src/backend/modules/modules-live.tsx'
import { type ChatNativeDm, toChatNativeDm } from '#src/places/directory/direct-chat.ts'
import { useAccountLookup } from '#src/places/directory/use-accounts.ts'
import { useAnswer } from '../joining/use-answer.ts'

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
  const unlistedId = dms && !listed ? dmId : undefined
  const chat = useAnswer(unlistedId ?? '', async () => {
    try {
      return await callContract(client, directChat, 'get', { id: unlistedId ?? '' })
    } catch (error) {
      if (isRefusal(error)) return null
      throw error
    }
  })
  const memberIds = useMemo(() => chat?.members.map(({ id }) => id) ?? [], [chat])
  const { accounts, isSettled, missingName } = useAccountLookup(memberIds)
  const unlisted = useMemo(
    () => (chat && isSettled ? toChatNativeDm(chat, currentProfileId(), accounts, new Map(), missingName) : undefined),
    [chat, isSettled, accounts, missingName],
  )
  if (unlistedId === undefined) return listed
  return chat === null ? null : unlisted
}
