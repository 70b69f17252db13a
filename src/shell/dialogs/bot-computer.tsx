import { IconButton } from '#design/button/icon-button.tsx'
import { toastFailure } from '#src/backend/backend.ts'
import { BotComputerSheet } from '#src/bots/computer/bot-computer-sheet.tsx'
import { ChannelPane } from '#src/channels/pane/channel-pane.tsx'
import { botMoodsOf } from '#src/channels/pane/to-row-message.ts'
import { ChannelRoom } from '#src/channels/room/channel-room.tsx'
import type { ChatRoom } from '#src/channels/room/chat-room.ts'
import { AppNavigateContext } from '#src/conversation/text/app-navigate-context.ts'
import { LoadingScreen } from '#design/states/loading-screen.tsx'
import { ScreenContexts } from '../workspace/screen-contexts.tsx'
import type { OpenComputer, WorkspaceState } from '../workspace/workspace-state.ts'

type BotComputerProps = { readonly workspace: WorkspaceState; readonly computer: OpenComputer }

/** A bot's computer, with the viewer's chat with the bot beside it. */
export function BotComputer({ workspace, computer: { id, dmId } }: BotComputerProps) {
  const { me, dms, pendingSends, navigate, closeComputer } = workspace
  const follow = (path: string) => {
    closeComputer()
    navigate(path)
  }
  return (
    <BotComputerSheet
      id={id}
      userId={me.id}
      onClose={closeComputer}
      chat={
        dmId === undefined ? (
          <LoadingScreen />
        ) : dmId === null ? null : (
          <ScreenContexts>
            <AppNavigateContext value={follow}>
              <ChannelRoom room={`dm:${dmId}`} channelId={dmId} pendingSends={pendingSends}>
                {room => (
                  <Chat
                    room={room}
                    dmId={dmId}
                    name={room.bots[0]?.name ?? dms?.find(dm => dm.id === dmId)?.user.name}
                    me={me}
                    onClose={closeComputer}
                  />
                )}
              </ChannelRoom>
            </AppNavigateContext>
          </ScreenContexts>
        )
      }
    />
  )
}

type ChatProps = {
  readonly room: ChatRoom
  readonly dmId: string
  readonly name: string | undefined
  readonly me: WorkspaceState['me']
  readonly onClose: () => void
}

function Chat({ room, dmId, name = 'Chat', me, onClose }: ChatProps) {
  const isWorking = [...botMoodsOf(room.messages).values()].some(mood => mood !== undefined && mood !== 'error')
  return (
    <ChannelPane
      me={me}
      room={room}
      channel={{ _id: dmId, name }}
      dm
      trailing={
        <>
          {isWorking && <IconButton icon="stop" aria-label="Stop" onClick={() => void toastFailure(room.stop())} />}
          <IconButton icon="close" aria-label="Close" onClick={onClose} />
        </>
      }
    />
  )
}
