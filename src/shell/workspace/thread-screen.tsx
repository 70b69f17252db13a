import { useMemo } from 'react'
import { ThreadPane } from '#src/channels/pane/thread-pane.tsx'
import type { ChatRoom } from '#src/channels/room/chat-room.ts'
import { useCardFromMessage } from '#src/conversation/card-from-message/use-card-from-message.tsx'
import { profileCards } from '../people/profile-cards.tsx'
import { mentionablesOf } from './mentionables.ts'
import type { OpenThread, WorkspaceState } from './workspace-state.ts'

type ThreadScreenProps = { readonly thread: OpenThread; readonly workspace: WorkspaceState }

/** The open thread, beside its conversation. */
export function ThreadScreen({ thread: { channelId, threadId, focus }, workspace }: ThreadScreenProps) {
  const { me, openRoom = '', server, audience, dm, guest, admin, can, moderate } = workspace
  const { pendingSends, navigate, setThreadOpen, openFromInbox } = workspace
  const cards = useCardFromMessage({ viewerId: me.id, guest, server, canManageServer: admin, navigate })
  const mentionables = useMemo(() => mentionablesOf({ people: audience, bots: [], reachableBots: [] }), [audience])
  const profile = useMemo(() => {
    const { profile: cardOf } = profileCards(workspace)
    return ({ online, bots, dismiss }: ChatRoom) => cardOf({ online, bots, dismiss })
  }, [workspace])
  return (
    <>
      <ThreadPane
        key={threadId}
        me={me}
        room={openRoom}
        channelId={channelId}
        threadId={threadId}
        focus={focus}
        pendingSends={pendingSends}
        mentionables={mentionables}
        canPin={dm !== undefined || can('can_manage_messages')}
        moderate={dm ? undefined : moderate}
        profile={profile}
        onCatchupSource={({ id, channel_id, created_at, room }) =>
          openFromInbox({ room, channelId: channel_id, message: { id, at: created_at } }, true)
        }
        cardFor={cards.cardFor}
        onOpenCard={cards.openCard}
        onCreateCard={
          cards.canCreateCard
            ? ({ id, text, authorName }, placeLabel) =>
                cards.openCreateCard({
                  messageId: id,
                  placeId: `channel:${threadId}`,
                  text,
                  authorName,
                  placeLabel,
                })
            : undefined
        }
        onClose={() => setThreadOpen(null)}
        onJump={message => openFromInbox({ room: openRoom, channelId, thread: threadId, message })}
      />
      {cards.dialog}
    </>
  )
}
