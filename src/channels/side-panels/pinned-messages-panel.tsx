import type { ComponentProps } from 'react'
import { IconButton } from '#design/button/icon-button.tsx'
import { Spinner } from '#design/indicators/spinner.tsx'
import { MwCenter, MwStack } from '#design/layout/stacks.tsx'
import { EmptyState } from '#design/states/empty-state.tsx'
import { LoadFailed } from '#design/states/load-failed.tsx'
import { StaleNotice } from '#design/states/stale-notice.tsx'
import { MessageCard } from './message-card.tsx'
import { PanelHeading } from './panel-popover.tsx'

type PinRow = Pick<ComponentProps<typeof MessageCard>, 'author' | 'at' | 'text' | 'files'> & {
  /** The message's. */
  readonly id: string
}

type PinnedMessagesPanelProps = {
  /** Nothing until they were read once. */
  readonly pins: readonly PinRow[] | undefined
  readonly canPin: boolean
  readonly failed?: boolean
  readonly retrying?: boolean
  readonly offline?: boolean
  readonly onRetry?: () => void
  readonly onJump: (messageId: string) => void
  readonly onUnpin: (messageId: string) => void
}

/** What people have pinned in a place. */
export const PinnedMessagesPanel = (props: PinnedMessagesPanelProps) => (
  <MwStack padding={3} gap={3}>
    <PanelHeading icon="pin">Pinned messages</PanelHeading>
    {props.pins ? <Pins {...props} pins={props.pins} /> : <Waiting {...props} />}
  </MwStack>
)

type PinsProps = PinnedMessagesPanelProps & { readonly pins: readonly PinRow[] }

const Pins = ({ pins, canPin, offline = false, onJump, onUnpin }: PinsProps) => (
  <>
    {offline && <StaleNotice />}
    {pins.length === 0 && (
      <EmptyState
        icon="pin"
        title="No pinned messages"
        description={
          canPin
            ? 'Right-click a message and pick Pin to keep it here.'
            : 'Pinned messages in this channel show up here.'
        }
      />
    )}
    {pins.map(({ id, ...card }, index) => (
      <MessageCard
        key={id}
        {...card}
        index={index}
        onClick={() => onJump(id)}
        actions={
          canPin && (
            <IconButton
              icon="close"
              tone="muted"
              aria-label={`Unpin ${card.author.name}’s message`}
              title="Unpin"
              onClick={() => onUnpin(id)}
            />
          )
        }
      />
    ))}
  </>
)

const Waiting = ({ failed = false, retrying, onRetry }: PinnedMessagesPanelProps) =>
  failed && onRetry ? (
    <LoadFailed what="pinned messages" retrying={retrying} onRetry={onRetry} />
  ) : (
    <MwCenter padding={6}>
      <Spinner />
    </MwCenter>
  )
