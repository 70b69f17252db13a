import { useChatOutbox } from '../send-queue/use-chat-outbox.ts'
import type { ChatRoom } from '../room/chat-room.ts'
import { ChannelRoom } from '../room/channel-room.tsx'
import { FakeModules } from '#src/backend/modules/testing/fake-modules.tsx'
import { render } from '#src/lib/testing/render.tsx'
import { type FakePlaces, ME } from './fake-places.ts'

type Opened = { readonly room: string; readonly channelId: string; readonly hidden?: boolean }

/** Opens a conversation as the workspace does. `room` gives it as it is now. */
export function openRoom(places: FakePlaces, opened: Opened) {
  let latest: ChatRoom | undefined
  function Workspace(shown: Opened) {
    const pendingSends = useChatOutbox()
    return (
      <ChannelRoom {...shown} pendingSends={pendingSends}>
        {room => {
          latest = room
          return null
        }}
      </ChannelRoom>
    )
  }
  const element = (shown: Opened) => (
    <FakeModules backend={places.backend} viewerId={ME}>
      <Workspace {...shown} />
    </FakeModules>
  )
  const { rerender, unmount } = render(element(opened))
  return {
    unmount,
    show: (shown: Opened) => rerender(element(shown)),
    room: (): ChatRoom => {
      if (!latest) throw new Error('No room was drawn.')
      return latest
    },
  }
}
