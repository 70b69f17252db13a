import { type ComponentProps, useMemo } from 'react'
import { memberLook } from '#src/people/looks/member-look.ts'
import { useFriends } from '#src/places/directory/use-friends.ts'
import { FriendsPane } from './friends-pane.tsx'

/** The start of the direct chats. */
export function FriendsHome(props: Omit<ComponentProps<typeof FriendsPane>, 'friends'>) {
  const { data, areCut } = useFriends()
  const friends = useMemo(
    () =>
      data?.map(person => ({
        id: person.id,
        member: memberLook(person, { online: person.status !== 'invisible' }),
      })),
    [data],
  )
  return <FriendsPane {...props} friends={friends} areCut={areCut} />
}
