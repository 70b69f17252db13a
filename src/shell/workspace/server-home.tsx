import { useEffect } from 'react'
import { Button } from '#design/button/button.tsx'
import { EmptyState } from '#design/states/empty-state.tsx'
import { LoadFailed } from '#design/states/load-failed.tsx'
import { endArrival } from '#src/host/arrival.ts'
import { isServerPage } from '#src/navigation/place-ref.ts'
import { isChannelJustCreated } from '#src/places/directory/created-channels.ts'
import { MessageSkeleton } from '#src/conversation/message-row/message-skeleton.tsx'
import { PaneHeader } from './pane.tsx'
import { useWorkspace, type WorkspaceState } from './workspace-state.ts'

/** A server without an open channel. Mostly it shows only until the address has been put right. */
export function ServerHome() {
  const workspace = useWorkspace()
  if (!workspace) return null
  return (
    <>
      <PaneHeader />
      <Content {...workspace} state={stateOf(workspace)} />
    </>
  )
}

function Content({ state, ...workspace }: WorkspaceState & { readonly state: ReturnType<typeof stateOf> }) {
  const { manageChannels, setDialog, serverClosed, serverRetrying, retryServer } = workspace
  useEffect(() => {
    if (state !== 'loading') endArrival() // no channel comes that has a field
  }, [state])
  switch (state) {
    case 'loading':
      return <MessageSkeleton />
    case 'error':
      return <LoadFailed what="this server" retrying={serverRetrying} onRetry={retryServer} />
    case 'closed':
      return (
        <EmptyState
          icon="archive"
          title="harborloom closed this server"
          description={
            <>
              {serverClosed}
              <br />
              Nobody can open it or post in it, and its bots are stopped. If you think this is a mistake, write to us.
            </>
          }
        />
      )
    case 'empty':
      return (
        <EmptyState
          icon="hash"
          title="No channels yet"
          description={manageChannels ? 'Make a channel to start talking.' : "The owner hasn't made any channels yet."}
          action={
            manageChannels && <Button onClick={() => setDialog({ kind: 'createChannel' })}>Create channel</Button>
          }
        />
      )
  }
}

function stateOf({ server, serverClosed, serverError, cid }: WorkspaceState) {
  if (serverClosed !== undefined || server?.closed) return 'closed'
  if (!server) return serverError ? 'error' : 'loading'
  // The address is about to lead to a channel, or to a page once it is known whether there is one.
  const isOnItsWay = isServerPage(cid) || isChannelJustCreated(cid) || server.channels.some(isOpenable)
  return isOnItsWay ? 'loading' : 'empty'
}

const isOpenable = ({ type }: { readonly type: string }) => type !== 'voice'
