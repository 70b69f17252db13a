import { useEffect } from 'react'
import { serverRecords } from '#modules/server/records.ts'
import { toastFailure, useUntil } from '#src/backend/backend.ts'
import { settleCommand } from '#src/backend/modules/settle-command.ts'
import { shownName } from '#src/people/looks/chat-person.ts'
import { useRecords } from '#src/records/records-binding.tsx'
import { useWorkspace, type WorkspaceState } from '../workspace/workspace-state.ts'
import { saveLastEmail } from './last-email.ts'
import { AddEmailBanner, GuestBanner, OwnershipOfferBanner } from './account-banners.tsx'

/** The banners that the signed-in person should see in the open place. */
export function WorkspaceAccountBanners() {
  const workspace = useWorkspace()
  return workspace && <Banners {...workspace} />
}

function Banners({ me, server, setDialog }: WorkspaceState) {
  const { commands } = useRecords(serverRecords)
  // A sign-in through the browser stores no e-mail, and without one the next start would make the user a guest.
  useEffect(() => {
    if (!me.isGuest && !me.needsEmail) saveLastEmail(me.email)
  }, [me])
  const transfer = server?.transfer?.to === me.id ? server.transfer : undefined
  const isOpen = useUntil(transfer?.expiresAt)
  const owner = server?.members.find(({ id }) => id === transfer?.by)
  const answer = (accept: boolean) => {
    if (server) void toastFailure(settleCommand(commands.answerOwnership({ id: server._id, accept }, { direct: true })))
  }
  return (
    <>
      <GuestBanner
        show={me.isGuest === true}
        onCreate={() => setDialog({ kind: 'claim' })}
        onSignIn={() => setDialog({ kind: 'guestSignIn' })}
      />
      <AddEmailBanner show={me.needsEmail} onAdd={() => setDialog({ kind: 'addEmail' })} />
      <OwnershipOfferBanner
        offer={
          server && transfer && isOpen
            ? { from: owner ? shownName(owner) : 'The owner', serverName: server.name }
            : undefined
        }
        onAnswer={answer}
      />
    </>
  )
}
