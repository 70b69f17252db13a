import * as stylex from '@stylexjs/stylex'
import { memo, type ReactNode, useContext, useState } from 'react'
import { LinkButton } from '#design/button/link-button.tsx'
import { Message, MwMessageBody } from '#design/message/message.tsx'
import { spaceTokens } from '#design/tokens/tokens.stylex.ts'
import { ThreadChip } from '../message-parts/thread-chip.tsx'
import { BotEventRow } from '../system-rows/bot-event-row.tsx'
import { DayDivider, NewMessagesDivider } from '../system-rows/dividers.tsx'
import { SavedRequestDialog } from '../system-rows/saved-request-dialog.tsx'
import { JoinRow, ModerationRow, PinNotice } from '../system-rows/system-lines.tsx'
import { PlaceTimelineRow } from '../timeline/place-timeline-row.tsx'
import { ChatRow } from './chat-row.tsx'
import { isSameRow, type MessageRowProps } from './message-row-props.ts'
import { SavedRequestContext } from './row-contexts.ts'
import type { BotEvent } from './row-message.ts'

/** One entry of a conversation, with what stands above it. */
export const MessageRow = memo((props: MessageRowProps) => {
  const { m, newDay = false, unread = false } = props
  const line = <SystemLine {...props} />
  const isLine = m.joined || m.mod || m.pin || m.record || m.event
  return (
    <>
      {newDay && (
        <Space>
          <DayDivider at={m.at} />
        </Space>
      )}
      {unread && (
        <Space>
          <NewMessagesDivider />
        </Space>
      )}
      {isLine ? <Space>{line}</Space> : <ChatRow {...props} />}
    </>
  )
}, isSameRow)

const Space = ({ children }: { readonly children: ReactNode }) => <div {...stylex.props(styles.space)}>{children}</div>

/** What the place writes about itself. */
function SystemLine({ m, act }: MessageRowProps) {
  const { id, author, text, mine, reactions, joined, mod, pin, record, event, at } = m
  const can = act.current
  if (joined) {
    return (
      <JoinRow
        name={author.name}
        text={text}
        mine={mine}
        reactions={reactions}
        onReact={can.onReact && (emoji => act.current.react(id, emoji))}
      />
    )
  }
  if (mod) return <ModerationRow mod={mod} />
  if (pin) {
    return (
      <PinNotice
        pin={pin}
        onOpen={can.onOpenMessage && ((messageId, time) => act.current.onOpenMessage?.(messageId, time))}
        onShowPins={can.onShowPins && (() => act.current.onShowPins?.())}
      />
    )
  }
  if (record) {
    return (
      <Message>
        <MwMessageBody>
          <PlaceTimelineRow record={record} />
        </MwMessageBody>
      </Message>
    )
  }
  return event && <EventLine m={m} act={act} event={event} at={at} />
}

type EventLineProps = Pick<MessageRowProps, 'm' | 'act'> & { readonly event: BotEvent; readonly at: number }

function EventLine({ m, act, event, at }: EventLineProps) {
  const isRequest = event.kind === 'spawned' && !event.project && !event.lead
  const thread = m.thread && <ThreadChip thread={m.thread} onOpen={() => act.current.onThread?.(m.id)} />
  return (
    <BotEventRow event={event} at={at} requestSaved={isRequest}>
      {isRequest ? (
        <>
          <SavedRequest m={m} event={event} />
          {thread}
        </>
      ) : (
        thread
      )}
    </BotEventRow>
  )
}

/** Leads the bot's maker to the chat in which it was set up; others read what the line kept of it. */
function SavedRequest({ m, event }: Pick<EventLineProps, 'm' | 'event'>) {
  const requests = useContext(SavedRequestContext)
  const { setup, bot } = event
  if (setup && requests?.me === m.authorId) {
    return <LinkButton onClick={() => requests.open(setup, bot, m.at)}>View saved request</LinkButton>
  }
  return <StoredRequest key={requests?.me} text={m.text} />
}

function StoredRequest({ text }: { readonly text: string }) {
  const [isOpen, setOpen] = useState(false)
  return <SavedRequestDialog text={text} open={isOpen} onOpenChange={setOpen} />
}

const styles = stylex.create({ space: { paddingBlock: `${spaceTokens.size3} ${spaceTokens.size0_5}` } })
