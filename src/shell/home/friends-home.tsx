import { type ComponentProps, useMemo } from 'react'
import { presenceRecords } from '#modules/presence/records.ts'
import { serverPlaceId } from '#src/backend/backend.ts'
import { memberLook } from '#src/people/looks/member-look.ts'
import { useFriends } from '#src/places/directory/use-friends.ts'
import { useMyServers } from '#src/places/directory/use-my-servers.ts'
import { useViews } from '#src/records/follow-views.ts'
import { useRecords } from '#src/records/records-binding.tsx'
import { FriendsPane } from './friends-pane.tsx'

/** The start of the direct chats. */
export function FriendsHome(props: Omit<ComponentProps<typeof FriendsPane>, 'friends'>) {
  const { data, areCut, inServers } = useFriends()
  const around = useAround()
  const friends = useMemo(
    () =>
      around &&
      data?.map(person => {
        const isAround = around === 'unknown' || !inServers.includes(person.id) || around.has(person.id)
        return { id: person.id, member: memberLook(person, { online: isAround && person.status !== 'invisible' }) }
      }),
    [data, inServers, around],
  )
  return <FriendsPane {...props} friends={friends} areCut={areCut} />
}

/** Who is there in one of the person's servers. Nothing while that is read. */
function useAround(): ReadonlySet<string> | 'unknown' | undefined {
  const { items = [] } = useMyServers()
  const { views } = useRecords(presenceRecords)
  const { states } = useViews(
    views.snapshot,
    items.map(({ id }) => ({ scopeId: serverPlaceId(id) })),
  )
  return useMemo(() => {
    if (states.some(({ status }) => status === 'loading')) return undefined
    if (states.some(({ data }) => !data)) return 'unknown'
    return new Set(states.flatMap(({ data }) => data?.online.map(({ userId }) => userId) ?? []))
  }, [states])
}
