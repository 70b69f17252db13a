import { defaultToaster } from '#kit/overlays/toast/toaster.ts'
import { channelRecords } from '#modules/channel/records.ts'
import { failureMessage, useNetwork } from '#src/backend/backend.ts'
import { toPlaceId } from '#src/places/directory/place-id.ts'
import { useRecords } from '#src/records/records-binding.tsx'
import type { ChatNativeMessage } from '../messages/chat-message.ts'
import { useMessageAuthor } from '../messages/message-author.ts'
import { usePins } from '../messages/use-pins.ts'
import { messageCardProps } from './message-card.tsx'
import { PanelPopover } from './panel-popover.tsx'
import { PinnedMessagesPanel } from './pinned-messages-panel.tsx'

type PlacePinsProps = {
  /** A place, or the bare id of a channel. */
  readonly channelId: string
  readonly onJump: (message: ChatNativeMessage) => void
}

/** The pinned messages of a place. */
export function PlacePins({ channelId, onJump }: PlacePinsProps) {
  const { data, error, fetching, refetch } = usePins(channelId)
  const isOnline = useNetwork()
  const authorOf = useMessageAuthor()
  const { pin } = useRecords(channelRecords).commands

  const setPinned = async (messageId: string, pinned: boolean) => {
    const settled = await pin({ messageId, placeId: toPlaceId(channelId), pinned }, { direct: true }).result
    if (settled.ok) void refetch()
    else defaultToaster.error(failureMessage(settled.error))
    return settled.ok
  }
  const unpin = async (messageId: string) => {
    if (!(await setPinned(messageId, false))) return
    const undo = { label: 'Undo', onAction: () => void setPinned(messageId, true) }
    defaultToaster('Message unpinned', { action: undo })
  }
  return (
    <PinnedMessagesPanel
      pins={data?.messages.map(message => ({ id: message.id, ...messageCardProps(message, authorOf) }))}
      canPin={data?.canPin ?? false}
      failed={error !== undefined}
      retrying={fetching}
      offline={!isOnline}
      onRetry={() => void refetch()}
      onJump={id => {
        const message = data?.messages.find(pinned => pinned.id === id)
        if (message) onJump(message)
      }}
      onUnpin={id => void unpin(id)}
    />
  )
}

type PinnedMessagesPopoverProps = PlacePinsProps & {
  readonly open: boolean
  readonly onOpenChange: (open: boolean) => void
}

export const PinnedMessagesPopover = ({ channelId, open, onOpenChange, onJump }: PinnedMessagesPopoverProps) => (
  <PanelPopover icon="pin" label="Pinned messages" open={open} onOpenChange={onOpenChange}>
    <PlacePins
      channelId={channelId}
      onJump={message => {
        onJump(message)
        onOpenChange(false)
      }}
    />
  </PanelPopover>
)
