import { defaultToaster } from '#kit/overlays/toast/toaster.ts'
import { shownName } from '#src/people/looks/chat-person.ts'
import { MemberSeatSetting, type OwnSeat, SeatsSetting } from './seats-setting.tsx'
import { hideSeatRequest, isSeatManager, type SeatServer, useServerSeats } from './use-server-seats.ts'
import { useSeatCommands } from './use-seat-commands.ts'

type ServerSeatsProps = {
  readonly server: SeatServer
  readonly viewerId: string
  /** `people` also tells the viewers how they stand themselves, `wallet` is for those who give seats. */
  readonly place: 'people' | 'wallet'
}

/** The seats of a server, on each of its pages that shows them. Nothing where it has none. */
export function ServerSeats({ server, viewerId, place }: ServerSeatsProps) {
  const { counts, holders, without, requests } = useServerSeats(server)
  const { dialog, ask } = useSeatCommands(server._id)
  const manages = isSeatManager(server, viewerId)
  if (!counts || (place === 'wallet' && !manages)) return null

  const viewer = place === 'people' ? server.members.find(({ id }) => id === viewerId) : undefined
  const own: OwnSeat | undefined = viewer && {
    seat: holders.has(viewerId) || viewerId === server.owner_id,
    askedAt: viewer.seatAsked,
    answer: viewer.seatAnswer,
  }
  const decline = (memberId: string) => {
    const request = requests.find(({ id }) => id === memberId)
    if (request) hideSeatRequest(server._id, memberId, request.at)
    defaultToaster('Seat request dismissed.')
  }
  return (
    <>
      <SeatsSetting
        seats={counts}
        own={own}
        requests={manages ? requests : undefined}
        members={place === 'wallet' ? without : undefined}
        onAsk={() => defaultToaster('Ask a server billing admin to assign you a seat.')}
        onApprove={ask}
        onDecline={decline}
      />
      {dialog}
    </>
  )
}

type MemberSeatProps = Omit<ServerSeatsProps, 'place'> & { readonly memberId: string }

/** The seat of one member, for those who give seats. */
export function MemberSeat({ server, viewerId, memberId }: MemberSeatProps) {
  const { holders, counts } = useServerSeats(server)
  const { dialog, ask, takeBack } = useSeatCommands(server._id)
  const member = server.members.find(({ id }) => id === memberId)
  if (!member || !counts || !isSeatManager(server, viewerId)) return null
  const name = shownName(member)
  return (
    <>
      <MemberSeatSetting
        name={name}
        seat={holders.has(memberId)}
        onGive={() => ask(memberId, name)}
        onTake={() => takeBack(memberId)}
      />
      {dialog}
    </>
  )
}
