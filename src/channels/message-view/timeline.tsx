import { createContext, type ReactNode, type RefObject, use, useCallback, useMemo, useState } from 'react'
import { MessageSkeleton } from '#src/conversation/message-row/message-skeleton.tsx'
import { MessageRow } from '#src/conversation/message-row/message-row.tsx'
import type { RowActions } from '#src/conversation/message-row/row-actions.ts'
import { isSameDay } from '#src/lib/time/format-time.ts'
import type { Arrivals } from './arrivals.ts'
import { CatchUpCard } from './catch-up-card.tsx'
import { LoadMoreSentinel } from './load-more-sentinel.tsx'
import { MessageList } from './message-list.tsx'
import type { MessageViewProps } from './message-view-props.ts'
import { findableText, isContinued, replyActions } from './row-rules.ts'
import { createTimelineItems, type MessageItem, type TimelineItem } from './timeline-items.ts'
import type { Flash } from './use-flash.ts'

type TimelineProps = {
  readonly view: MessageViewProps
  readonly intro: ReactNode
  readonly act: RefObject<RowActions>
  /** Which actions there are. */
  readonly can: string
  readonly arrivals: Arrivals
  readonly editing: string | undefined
  readonly flash: Flash | undefined
  readonly replyingTo: string | undefined
  readonly onMentionSeen: (id: string) => void
  readonly toEnd: number
  readonly listRef: RefObject<HTMLDivElement | null>
}

/** The rows of a conversation. Each is drawn again only when something in it has changed. */
export function Timeline(props: TimelineProps) {
  const { view, intro, act, can, arrivals, editing, flash, replyingTo, onMentionSeen, toEnd, listRef } = props
  const { channelId, messages, loaded = true, done = true, unreadFrom, canUndo, waitingOn, cardFor, catchUp } = view
  const { onLoadOlder, onLoadNewer, onJumpToPresent } = view

  const [itemsOf] = useState(createTimelineItems)
  const [hasCatchUp, hasNewer] = [catchUp !== undefined, onLoadNewer !== undefined]
  const items = useMemo(
    () => itemsOf({ messages, loaded, done, hasCatchUp, hasNewer }),
    [itemsOf, messages, loaded, done, hasCatchUp, hasNewer],
  )
  const { undoable, retryable } = useMemo(() => replyActions(messages), [messages])

  const drawMessage = useCallback(
    ({ key, message, previous }: MessageItem) => {
      const { id, at, authorId, reply } = message
      const card = cardFor?.(id)
      const mayUndo = reply && (!canUndo || (authorId !== '' && canUndo(authorId, reply)))
      return (
        <MessageRow
          m={message}
          newDay={previous ? !isSameDay(previous.at, at) : done}
          unread={unreadFrom !== undefined && unreadFrom === at}
          continued={isContinued(message, previous)}
          undoable={Boolean(mayUndo) && undoable.has(id)}
          retryable={retryable.has(id)}
          editing={editing === id}
          flash={(flash?.id === id && flash.phase) || false}
          unreadMention={arrivals.mentions.has(id)}
          onMentionSeen={onMentionSeen}
          replying={replyingTo === id}
          arrived={arrivals.arrived.has(key)}
          threadArrived={arrivals.threadsArrived.has(key)}
          embedsArrived={arrivals.previewsArrived.has(key)}
          waiting={reply && waitingOn?.(authorId, reply)}
          cardId={card?.id}
          cardProjectId={card?.projectId}
          cardKey={card?.key}
          cardTitle={card?.title}
          cardStatus={card?.status}
          can={can}
          act={act}
        />
      )
    },
    [
      act,
      arrivals,
      can,
      canUndo,
      cardFor,
      done,
      editing,
      flash,
      onMentionSeen,
      replyingTo,
      retryable,
      undoable,
      unreadFrom,
      waitingOn,
    ],
  )
  const draw = useCallback(
    (item: TimelineItem) => {
      if (item.kind === 'message') return drawMessage(item)
      if (item.kind === 'gap') return <LoadMoreSentinel onLoad={() => onLoadOlder?.(item.before)} />
      return <Slot name={item.kind} />
    },
    [drawMessage, onLoadOlder],
  )
  const slots: Slots = {
    skeleton: <MessageSkeleton />,
    intro,
    older: onLoadOlder && <LoadMoreSentinel onLoad={() => onLoadOlder()} />,
    newer: onLoadNewer && <LoadMoreSentinel onLoad={onLoadNewer} />,
    catchUp: catchUp && <CatchUpCard {...view} catchUp={catchUp} />,
  }
  const aim = flash && items.find(item => item.kind === 'message' && item.message.id === flash.id)
  return (
    <SlotsContext value={slots}>
      <MessageList
        items={items}
        textOf={textOf}
        draw={draw}
        reset={channelId}
        toEnd={toEnd}
        said={view.said}
        target={flash && { key: aim?.key, n: flash.n }}
        isOld={onJumpToPresent !== undefined}
        scrollRef={listRef}
      />
    </SlotsContext>
  )
}

const textOf = (item: TimelineItem) => (item.kind === 'message' ? findableText(item.message) : '')

type Slots = Readonly<Record<Exclude<TimelineItem['kind'], 'message' | 'gap'>, ReactNode>>

/** What changes with every drawing reaches its row this way, and leaves the messages alone. */
const SlotsContext = createContext<Slots | undefined>(undefined)

const Slot = ({ name }: { readonly name: keyof Slots }) => use(SlotsContext)?.[name]
