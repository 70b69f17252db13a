import { RouterContextProvider } from '@tanstack/react-router'
import { FakeModules } from '#src/backend/modules/testing/fake-modules.tsx'
import { TimeoutContext } from '#src/conversation/composer/timeout.ts'
import { render } from '#src/lib/testing/render.tsx'
import { routerAt } from '#src/navigation/testing/router-at.ts'
import { ChannelPane, type ChannelPaneProps } from '../pane/channel-pane.tsx'
import { ChannelRoom } from '../room/channel-room.tsx'
import { type PendingSends, useChatOutbox } from '../send-queue/use-chat-outbox.ts'
import { type FakePlaces, ME } from './fake-places.ts'

type Opened = Partial<Omit<ChannelPaneProps, 'room'>> &
  Pick<ChannelPaneProps, 'channel'> & {
    readonly room?: string
    /** The person can't write until then. */
    readonly mutedUntil?: number
  }

/** Shows a conversation on the page, as the workspace does. */
export function openPane(places: FakePlaces, opened: Opened) {
  let sends: PendingSends | undefined
  const router = routerAt(`/channels/s1/${opened.channel._id}`)
  function Workspace({ room = 's1', mutedUntil, ...pane }: Opened) {
    const pendingSends = useChatOutbox()
    sends = pendingSends
    return (
      <TimeoutContext value={mutedUntil}>
        <ChannelRoom room={room} channelId={pane.channel._id} pendingSends={pendingSends}>
          {chat => <ChannelPane me={{ id: ME, name: ME }} {...pane} room={chat} />}
        </ChannelRoom>
      </TimeoutContext>
    )
  }
  const element = (shown: Opened) => (
    <FakeModules backend={places.backend} viewerId={ME}>
      <RouterContextProvider router={router}>
        <div style={{ display: 'flex', height: 600, width: 700 }}>
          <Workspace {...shown} />
        </div>
      </RouterContextProvider>
    </FakeModules>
  )
  const { host, rerender } = render(element(opened))
  return { host, router, sends: () => sends, show: (shown: Opened) => rerender(element(shown)) }
}
