import { shownName } from '#src/people/looks/chat-person.ts'
import { FirstRunWelcome, FriendsPane } from '../routes/late-screens.ts'
import { PaneHeader } from './pane.tsx'
import { useWorkspace } from './workspace-state.ts'

/** The start of the direct chats; for somebody without a server the start of everything. */
export function DmHome() {
  const workspace = useWorkspace()
  if (!workspace) return null
  const { me, servers, slots, firstServer, startFirstServer, joinFirstServer } = workspace
  const { startDm, startInvite, setDialog } = workspace
  if (servers.length > 0 && !firstServer.busy) {
    return (
      <FriendsPane
        leading={slots.leading}
        onMessage={startDm}
        onMessageBot={() => setDialog({ kind: 'messageBot' })}
        onInvite={startInvite}
      />
    )
  }
  return (
    <>
      <PaneHeader />
      <FirstRunWelcome {...firstServer} name={shownName(me)} onStart={startFirstServer} onJoin={joinFirstServer} />
    </>
  )
}
