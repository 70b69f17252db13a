import { useMemo } from 'react'
import { botRecords } from '#modules/bot/records.ts'
import { useNativeView } from '#src/backend/modules/native-view.ts'
import { memberLook } from '#src/people/looks/member-look.ts'
import type { PickerEntry } from '#src/people/picker/use-capped-picks.ts'
import { useFriends } from '#src/places/directory/use-friends.ts'

/** Who can be taken into a chat: people that the person knows, and their own bots. What fails is tried again. */
export function useChatChoices() {
  const friends = useFriends()
  const bots = useNativeView(botRecords, 'list', { limit: 100 })
  const retry = () => {
    if (friends.error) void friends.refetch()
    if (bots.error) void bots.refresh()
  }

  const people = useMemo(
    () => friends.data?.map((person): PickerEntry => ({ id: person.id, member: memberLook(person) })),
    [friends.data],
  )
  const ownBots = useMemo(
    () =>
      bots.data?.items.map(({ id, name, face }): PickerEntry => ({
        id,
        member: { name, bot: true, seed: face ?? id },
      })),
    [bots.data],
  )
  return {
    people,
    areCut: friends.areCut,
    bots: ownBots,
    failed: friends.error !== undefined && !people,
    retrying: friends.fetching,
    onRetry: retry,
  }
}
